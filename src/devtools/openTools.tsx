import { signal } from "@preact/signals";
import { useErrorBoundary } from "preact/hooks";
import { Dialog } from "../ui/Dialog";
import { useLingering } from "../ui/modal";
import { Output, type Tool, type ToolProps } from "./kit";

interface OpenTool extends ToolProps {
  Tool: Tool;
  key: number;
}

export const openTools = signal<OpenTool[]>([]);
let opened = 0;

/** Each opening starts afresh. */
export function openTool(Tool: Tool): void {
  const others = openTools.peek().filter((other) => other.open.peek() && other.Tool !== Tool);
  openTools.value = [...others, { Tool, open: signal(true), key: ++opened }];
}

export const OpenTools = () => openTools.value.map((tool) => <Place {...tool} key={tool.key} />);

function Place({ Tool, open }: OpenTool) {
  const [error] = useErrorBoundary();
  if (!useLingering(open.value, 150)) return null;
  return error ? <NotAvailable open={open} error={error} /> : <Tool open={open} />;
}

/** While the game still starts, much of what tools look at is not there yet. */
const NotAvailable = ({ open, error }: ToolProps & { error: unknown }) => (
  <Dialog open={open} title="Not Available">
    <Output>{String(error)}</Output>
  </Dialog>
);

/** Says why an action of the menu could not be done. */
export const tellFailure = (error: unknown) =>
  openTool(({ open }) => <NotAvailable open={open} error={error} />);
