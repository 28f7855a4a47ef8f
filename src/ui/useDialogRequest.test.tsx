// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from "@testing-library/preact";
import { afterEach, expect, test } from "vitest";
import { createRequestStore } from "../core/requestStore";
import { useDialogRequest } from "./useDialogRequest";

afterEach(cleanup);

test("a dialog shows what was asked before it came, and then what was asked while it was open", async () => {
  const store = createRequestStore<{ title: string }, string>("refused");
  const Host = () => {
    const { request, answer } = useDialogRequest(store);
    if (!request) return null;
    const { title } = request;
    return (
      <button type="button" onClick={() => answer(`saw ${title}`)}>
        {title}
      </button>
    );
  };
  // Asked before Host exists, so the store has to keep it until the hook takes it on mounting.
  const answers = [store.show({ title: "first" })];
  render(<Host />);
  // "first" is on screen and no longer in the store. "second" waits there until "third" takes its
  // place, which settles it with "refused".
  for (const title of ["second", "third"]) answers.push(store.show({ title }));
  for (const title of ["first", "third"]) {
    await act(() => void fireEvent.click(screen.getByText(title)));
  }
  expect(screen.queryByRole("button")).toBeNull();
  expect(await Promise.all(answers)).toEqual(["saw first", "refused", "saw third"]);
});

test("an answer that comes late belongs to the request for which it was made", async () => {
  const store = createRequestStore<{ title: string }, string>("refused");
  const answers: ((result: string | Promise<string>) => void)[] = [];
  const Host = () => {
    const { request, answer } = useDialogRequest(store);
    // Keeps the answer function of each render that has a request, so answers[0] belongs to
    // "first" for good.
    if (request) answers.push(answer);
    return <p>{request?.title}</p>;
  };
  render(<Host />);
  const ask = async (title: string) => {
    const answer = store.show({ title });
    await act(async () => {});
    // Wrapped in an object, because an async function waits for a promise it returns: ask would
    // not end before the dialog was answered.
    return { answer };
  };
  const first = await ask("first");
  await act(async () => answers[0]!("closed"));
  const second = await ask("second");
  // Goes to "first", which is settled as "closed" already, and must leave "second" on screen.
  await act(async () => answers[0]!("bought"));
  screen.getByText("second");
  await act(async () => answers.at(-1)!(Promise.resolve("bought and seen")));
  expect([await first.answer, await second.answer]).toEqual(["closed", "bought and seen"]);
});
