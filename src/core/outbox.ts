import { KeptMap } from "./keptMap";

/** How one kind of request is made, and what becomes of its answer. */
interface Errand<Key, Note, Answer, Outcome> {
  /**
   * No answer means: another time. The service may have heard it all the same, so what it gets again must count once.
   * `isRepeated` says that something under this key may have gone out before.
   */
  ask(key: Key, note: Note, isRepeated: boolean): Promise<Answer | null | undefined>;
  /** What the sender is told, once all that follows from the answer is safe. Without it the request is made again. */
  settle(answer: Answer, key: Key, note: Note): Promise<Outcome | undefined> | Outcome | undefined;
}

/**
 * Requests that must get through once, also when the game is closed meanwhile. Each is noted on the device before it
 * leaves, and forgotten when all that follows from its answer is safe. Of what piles up under a key only the last is sent.
 */
export class Outbox<Key, Note, Answer, Outcome = Answer> {
  private readonly notes = new KeptMap<Key, Note>();
  /** Those of which nothing has left yet. */
  private readonly fresh = new Set<Key>();
  private readonly deliveries = new Map<Key, Promise<Outcome | undefined>>();

  constructor(private readonly errand: Errand<Key, Note, Answer, Outcome>) {}

  /** Takes up what an earlier run could not settle. */
  open(storageKey: string): void {
    this.notes.open(storageKey);
  }

  get(key: Key): Note | undefined {
    return this.notes.get(key);
  }

  has(key: Key): boolean {
    return this.notes.has(key);
  }

  isOnItsWay(key: Key): boolean {
    return this.deliveries.has(key);
  }

  /** It no longer matters. */
  drop(key: Key): void {
    this.notes.delete(key);
  }

  /** Answers once everything is settled, and with nothing when it has to wait for another try. */
  send(key: Key, note: Note): Promise<Outcome | undefined> {
    if (!this.notes.has(key)) this.fresh.add(key);
    this.notes.set(key, note);
    return this.deliver(key);
  }

  /** Tries again whatever waits, and answers how much that was. */
  async sendAll(): Promise<number> {
    return (await Promise.all([...this.notes.keys()].map((key) => this.deliver(key)))).length;
  }

  private deliver(key: Key): Promise<Outcome | undefined> {
    const delivery = this.deliveries.get(key) ?? this.deliverLatest(key);
    this.deliveries.set(key, delivery);
    return delivery;
  }

  private async deliverLatest(key: Key): Promise<Outcome | undefined> {
    await undefined; // `deliver` notes the delivery before anything can fail
    try {
      let note: Note | undefined;
      while (this.notes.has(key) && this.notes.get(key) !== note) {
        note = this.notes.get(key) as Note;
        const answer = await this.errand.ask(key, note, !this.fresh.delete(key));
        const isLatest = () => this.notes.get(key) === note;
        const outcome = answer && isLatest() ? await this.errand.settle(answer, key, note) : undefined;
        if (outcome === undefined || !isLatest()) continue;
        this.notes.delete(key);
        return outcome;
      }
    } finally {
      this.deliveries.delete(key);
    }
  }
}
