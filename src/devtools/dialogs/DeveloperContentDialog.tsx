/*
 * Shows a short text about the loaded content: its template count, one sample value and the
 * version numbers.
 */
import { useMemo } from "preact/hooks";
import { isProvided, services } from "../../core/services";
import { KnownETs } from "../../schema/knownTemplates";
import { Dialog } from "../../ui/Dialog";
import { Output, type ToolProps } from "../kit";

export function DeveloperContentDialog({ open }: ToolProps) {
  // Computed once per mount, so an open dialog doesn't follow later changes.
  const summary = useMemo(describeContent, []);
  return (
    <Dialog open={open} title="Content">
      <Output>{summary}</Output>
    </Dialog>
  );
}

function describeContent(): string {
  // The order matters: `services.content` is read only after `isProvided` has confirmed that it's
  // there.
  if (!isProvided("content") || !services.content.loaded) return "Services not initialized yet.";
  const { content, environment, manifest } = services;
  // A missing template or component ends as "N/A", while an initial value of 0 is still shown as
  // 0.
  const gems = content.getTemplateById(KnownETs.PremiumCurrency)?.components.resource;
  return [
    `Entity Templates: ${content.templateCount}`,
    `e_resource_premium_currency initialValue: ${gems?.initialValue ?? "N/A"}`,
    `Content Version: ${environment.version}`,
    `Manifest Version: ${manifest.loadedVersion?.toVersionString() ?? "N/A"}`,
  ].join("\n");
}
