/*
 * Offers the partner's sign-up while `freecashStore` holds a request, and answers that request
 * with whether the sign-up was begun. The button waits for the `freecash` service: true follows
 * when it resolves, false when it throws. Closing the dialog answers false as well.
 */
import { useEffect } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { freecashStore } from "../../live/dialogRequests";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { useDialogRequest } from "../../ui/useDialogRequest";
import styles from "./FreecashDialog.module.css";

/**
 * Adds the common prefix: "cta_button" looks up "freecash_cta_button".
 */
const text = (key: string) => Loc.get("IAP", `freecash_${key}`);
const art = (name: string) => `/assets/freecash/${name}.png`;

/**
 * The picture's file name, then the middle of the text keys: "money" leads to
 * "freecash_benefit_money_title" and "freecash_benefit_money_desc".
 */
const benefits = [
  ["CreditCards", "money"],
  ["ReRollIcon", "boosters"],
  ["bonusBOX", "bonus"],
] as const;

/** The partner who pays players for playing. */
export function FreecashDialog() {
  const { request, answer } = useDialogRequest(freecashStore);
  // Bound to the request, so a view counts once per opening and not per render. The null after
  // closing counts nothing.
  useEffect(() => {
    if (request) Stats.Count(StatsAction.freecash_view_popup);
  }, [request]);

  const signUp = async () => {
    try {
      await services.freecash.beginSignup(request!.fromShop);
      // Comes after the await, so that a rejected sign-up skips it and is answered with false
      // below.
      answer(true);
    } catch (error) {
      Log.Warn(`[FreecashDialog] signup failed: ${error}`);
      answer(false);
    }
  };
  return (
    <Dialog
      open={request !== null}
      title={text("dialog_title")}
      onclose={() => answer(false)}
      footer={
        <Button look="primary" haptic="medium" onClick={signUp}>
          <img src={art("freecashlogo_icon")} alt="" width={32} height={32} />
          {text("cta_button")}
        </Button>
      }
    >
      <img class={styles.logo} src={art("logo_freecash")} alt="FreeCash" />
      <h3 class={styles.subtitle}>{text("dialog_subtitle")}</h3>
      <p>{text("dialog_body")}</p>
      <ul class={styles.benefits}>
        {benefits.map(([picture, benefit]) => (
          <li key={benefit}>
            <img src={art(picture)} alt="" width={52} height={52} />
            <div>
              <h3>{text(`benefit_${benefit}_title`)}</h3>
              {text(`benefit_${benefit}_desc`)}
            </div>
          </li>
        ))}
      </ul>
    </Dialog>
  );
}
