/*
 * Lets the player pick a language and asks before switching to it. A pick is held in a signal
 * while the dialog is up. Only confirming writes it to the preferences and restarts the app, and
 * until then the texts stay in the current language.
 */
import { useSignal } from "@preact/signals";
import { services } from "../../core/services";
import { Loc } from "../../core/texts/loc";
import { appState } from "../../platform/appState";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import styles from "./settings.module.css";

/** Each as those call it who speak it. */
const languageNames: Record<string, string> = {
  en: "English",
  es: "Español",
  de: "Deutsch",
  fr: "Français",
  pt: "Português",
  zh: "中文",
  ko: "한국어",
};

/**
 * A language without an entry is listed by its bare code.
 */
const nameOf = (code: string) => languageNames[code] ?? code;

/** Until the device has kept the choice. */
const RESTART_DELAY_MS = 100;

/** Another language takes a new start, so the player is asked first. */
export function LanguageChoice() {
  const wanted = useSignal(Loc.language);
  const isAsking = useSignal(false);
  const language = nameOf(wanted.value);
  // Every text of the dialog may name the wanted language: "header" looks up
  // confirm_set_locale_header, with "Deutsch" as the language if "de" was picked.
  const text = (key: string) => Loc.get("Profile", `confirm_set_locale_${key}`, { language });
  const change = () => {
    isAsking.value = false;
    // Written before the restart is scheduled, because the choice has to outlast the running app.
    services.preferences.SetString("Language", wanted.value);
    setTimeout(appState.restart, RESTART_DELAY_MS);
  };
  return (
    <>
      <select
        class={styles.languages}
        aria-label={Loc.get("Profile", "localedialog_headertext")}
        value={Loc.language}
        onChange={({ currentTarget }) => {
          wanted.value = currentTarget.value;
          // The browser has already moved the select to the new entry. It is set back here, after
          // the value was read, so that cancelling doesn't leave it on a language that isn't in
          // use.
          currentTarget.value = Loc.language;
          // Picking the current language again asks nothing.
          isAsking.value = wanted.value !== Loc.language;
        }}
      >
        {Loc.languages.map((code) => (
          <option key={code} value={code}>
            {nameOf(code)}
          </option>
        ))}
      </select>
      <Dialog
        open={isAsking}
        title={text("header")}
        footer={
          <>
            <Button
              look="cancel"
              onClick={() => {
                isAsking.value = false;
              }}
            >
              {text("cancel")}
            </Button>
            <Button look="primary" onClick={change}>
              {text("confirm")}
            </Button>
          </>
        }
      >
        <p>{text("body")}</p>
      </Dialog>
    </>
  );
}
