/*
 * Asks for a rating in stars and leads on by the result. All stars end the request and ask the
 * platform for its review dialog; fewer switch to a second dialog that offers to write to support.
 * Both dialogs belong to one request from `rateAppStore`, and the signal `asksWhy` decides which
 * of them is open. The request is answered with true after all stars or when feedback is sent, and
 * with false when the player closes or declines.
 */
import { signal } from "@preact/signals";
import { useEffect, useMemo } from "preact/hooks";
import { Log } from "../../core/log";
import { services } from "../../core/services";
import { Stats, StatsAction, StatsProp } from "../../core/stats/stats";
import { Loc } from "../../core/texts/loc";
import { rateAppStore } from "../../live/dialogRequests";
import { inAppReview } from "../../platform/inAppReview";
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { canWriteToSupport, writeToSupport } from "../../ui/supportMail";
import { useDialogRequest } from "../../ui/useDialogRequest";
import styles from "./RateAppSoftPromptDialog.module.css";
import { MOST_STARS, StarRow } from "./StarRow";

const startAnew = () => ({ stars: signal(0), asksWhy: signal(false) });

/** Whoever gives all stars is sent to the store. What others miss, they can tell us. */
export function RateAppSoftPromptDialog() {
  const { request, answer } = useDialogRequest(rateAppStore);
  // Made anew for each request, so that neither the stars nor the second question carry over from
  // the last time.
  const { stars, asksWhy } = useMemo(startAnew, [request]);
  const appName = services.gameConstants.appDisplayName;

  useEffect(() => {
    if (!request) return;
    Stats.Count(StatsAction.app_soft_review_displayed);
    // Runs whenever the request ends, also after an answer of true, so each display is followed by
    // one of the two dismissals. The `asksWhy` held here belongs to the request that ends, not to
    // the fresh pair made for the next one. It is peeked at because only its last value matters.
    return () =>
      Stats.Count(
        asksWhy.peek()
          ? StatsAction.app_soft_review_feedback_dismissed
          : StatsAction.app_soft_review_dismissed,
      );
  }, [request]);

  function submit(): void {
    Stats.Count(StatsAction.app_soft_review_clicked, { [StatsProp.stars]: stars.value });
    // With no stars the button is disabled, so this branch stands for one to four. The request
    // stays unanswered while the second dialog is open.
    if (stars.value < MOST_STARS) {
      asksWhy.value = true;
      Stats.Count(StatsAction.app_soft_review_feedback_displayed);
      return;
    }
    // Answered first, so that our dialog closes without waiting for the platform. Whether the
    // native request succeeds changes only the log, not the answer.
    answer(true);
    inAppReview.request().then(
      () => Log.Info("[RateApp] Native review dialog requested after 5-star rating"),
      (error) => Log.Warn(`[RateApp] Native review request failed: ${error}`),
    );
  }

  function sendFeedback(): void {
    // Where no mail can be written, the press leaves the dialog open and the request unanswered.
    if (!canWriteToSupport()) return;
    answer(true);
    // The stars can still be read after the answer, since this function holds on to the signal of
    // its own request.
    writeToSupport("Feedback", `Rating: ${stars.value}/${MOST_STARS}`);
  }

  return (
    <>
      <Dialog
        open={request !== null && !asksWhy.value}
        title={Loc.get("RateApp", "rate_app_header_text")}
        onclose={() => answer(false)}
        footer={
          <Button look="primary" disabled={stars.value === 0} onClick={submit}>
            {Loc.get("RateApp", "rate_app_submit_button")}
          </Button>
        }
      >
        <img class={styles.narrator} src="/assets/common/narrator/narrator_thumbsup.png" alt="" />
        <p class={styles.question}>{Loc.get("RateApp", "rate_app_body_text", { appName })}</p>
        <StarRow stars={stars} />
      </Dialog>
      <Dialog
        open={request !== null && asksWhy.value}
        title={Loc.get("RateApp", "rate_app_feedback_header_text")}
        onclose={() => answer(false)}
        footer={
          <>
            <Button look="cancel" onClick={() => answer(false)}>
              {Loc.get("RateApp", "rate_app_feedback_no_thanks_button")}
            </Button>
            <Button look="primary" onClick={sendFeedback}>
              {Loc.get("RateApp", "rate_app_feedback_send_button")}
            </Button>
          </>
        }
      >
        <p>{Loc.get("RateApp", "rate_app_feedback_body_text", { appName })}</p>
      </Dialog>
    </>
  );
}
