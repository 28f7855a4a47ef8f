/*
 * Draws sample states of the shared interface parts, with fixed data, into the element `app`. The
 * texts are loaded first; then Gallery is mounted once and lays out its sections one below
 * another. The `open` parameter of the address is read once into a signal of the module, and
 * Dialogs seeds its own signals from it, so that the page can start with one layer already
 * showing. Sections that change keep their state in signals of their own: a click writes the
 * signal, and the component that reads it is drawn anew.
 */
import { signal, useSignal } from "@preact/signals";
import { type ComponentChildren, render } from "preact";
import { useEffect } from "preact/hooks";
import { Loc } from "../core/texts/loc";
import { Avatar } from "./Avatar";
import { cannedAvatarPath } from "./avatarUrl";
import "./base.css";
import { Button, type ButtonLook } from "./Button";
import { Card } from "./Card";
import { ConfirmDialog, Dialog } from "./Dialog";
import { DicePicture } from "./dice/DicePicture";
import { DicePreview } from "./dice/DicePreview";
import { formatCountdownShort } from "./duration";
import { FullScreenPage } from "./FullScreenPage";
import styles from "./gallery.module.css";
import { Icon, type IconName } from "./icons";
import { LeaderboardRow } from "./LeaderboardRow";
import { CollectionBadge, LeagueBadge, LevelBadge } from "./levelBadges";
import { Badge, CountBubble, DoneMark, LockMark, Ribbon } from "./marks";
import { Cheer, FullScreenOverlay, LoadingOverlay, Spinner } from "./Overlay";
import { BackButton, EmptyState, PageHeader } from "./Page";
import { ProgressBar } from "./ProgressBar";
import { Chest, RewardCell, VideoIcon } from "./Reward";
import { RESOURCE_ICONS } from "./resourceIcons";
import { Switch } from "./Switch";
import { TimerBadge } from "./TimerBadge";
import { WalletPill } from "./WalletPill";

// Every shared part in every state. For the development server only: /gallery.html

const open = signal(new URLSearchParams(location.search).get("open"));

/**
 * The samples share an inner div apart from the heading, so a layout for them leaves the title
 * alone.
 */
const Section = ({ title, children }: { title: string; children: ComponentChildren }) => (
  <section class={styles.section}>
    <h2>{title}</h2>
    <div>{children}</div>
  </section>
);

/**
 * The type rejects a name that isn't a look but doesn't notice one left out, so a new look has to
 * be added by hand. "icon" is absent because it needs a picture and an aria-label; Buttons gives
 * it a section of its own.
 */
const looks: ButtonLook[] = [
  "primary",
  "secondary",
  "cancel",
  "delete",
  "buy",
  "unaffordable",
  "outlined",
  "link",
];
/**
 * Checked against the keys of `drawings` in icons.tsx. A drawing added there shows up here once
 * its name is in this list too.
 */
const icons: IconName[] = [
  "cross",
  "plus",
  "back",
  "arrow",
  "chevron",
  "check",
  "refresh",
  "star",
  "home",
  "dice",
  "medal",
  "calendar",
  "cup",
  "bag",
  "infinity",
  "envelope",
  "google",
  "apple",
  "facebook",
];

/**
 * A row for LeaderboardRow, without `isMe` and `zone`, which People adds. Ranks count from 0 here,
 * and the id follows from the rank, so two samples need different ranks to differ. The avatar
 * number runs from 2 to 29 in steps of three: rank 3 gives 11, and rank 28 gives 84 % 30 + 2 = 26.
 */
const player = (rank: number, screenName: string, score: number) => ({
  playerId: 4711 + rank,
  rank,
  score,
  screenName,
  avatarUrl: `Avatar: ${((rank * 3) % 30) + 2}`,
  customAvatarUrl: "",
});

/**
 * Two kinds of waiting stand side by side: "Save" is told from outside that it is busy, while
 * "Takes a while" returns a promise that resolves after 1.5 seconds, to show what Button does with
 * such a handler. The looks serve as keys as well, so a name must not occur twice in the list.
 */
const Buttons = () => (
  <>
    <Section title="Buttons">
      {looks.map((look) => (
        <Button key={look} look={look}>
          {look}
        </Button>
      ))}
      <Button look="primary" size="large" haptic="medium">
        NEW GAME
      </Button>
      <Button look="buy">
        <img src={RESOURCE_ICONS.gem} alt="" width={24} height={24} /> 250
      </Button>
      <Button look="buy">
        <VideoIcon /> Free
      </Button>
      <Button look="primary" size="small">
        Claim
      </Button>
    </Section>
    <Section title="Busy, running, disabled">
      <Button look="primary" busy>
        Save
      </Button>
      <Button look="secondary" onClick={() => new Promise((done) => setTimeout(done, 1500))}>
        Takes a while
      </Button>
      <Button look="primary" disabled>
        Disabled
      </Button>
      <Button look="cancel" disabled>
        Disabled
      </Button>
    </Section>
    <Section title="Icon buttons">
      <Button look="icon" aria-label="Back">
        <img src="/assets/common/BackIcon.svg" alt="" width={22} height={22} />
      </Button>
      <Button look="icon" aria-label="Help">
        <img src="/assets/common/HelpIcon.svg" alt="" width={22} height={22} />
      </Button>
      <Button look="icon" aria-label="Settings" disabled>
        <img src="/assets/common/SettingsIcon.svg" alt="" width={22} height={22} />
      </Button>
      <div class={styles.icons}>
        {icons.map((name) => (
          <Icon key={name} name={name} />
        ))}
      </div>
    </Section>
  </>
);

/**
 * Levels 7 and 12 are drawn in the normal style, 128 and 240 in the one that levelBadges.tsx keeps
 * for more than two digits. The countdown is a finished string, so that pill stays at 14:59.
 */
const Wallet = () => {
  const count = useSignal(1250);
  const bump = useSignal(false);
  // Count and bump change together, from 1250 to 1275 on the first click. The bump is a pulse: it
  // has to fall back to false, here after 250 ms, or a later click would write true over true and
  // the pill would see no change.
  const grow = () => {
    count.value += 25;
    bump.value = true;
    setTimeout(() => {
      bump.value = false;
    }, 250);
  };
  return (
    <Section title="Wallet and badges">
      <WalletPill kind="gem" count={count.value} bump={bump.value} showPlus onclick={grow} />
      <WalletPill kind="coin" count={87_400} />
      <WalletPill kind="gem" count={3} countdown="14:59" />
      <WalletPill kind="coin" count={320} compact />
      <WalletPill kind="xp" count={45} compact />
      <LevelBadge level={7} />
      <LevelBadge level={128} dark />
      <CollectionBadge level={12} />
      <CollectionBadge level={240} claimableCount={3} />
      <Badge tone="coral">HARD</Badge>
      <Badge tone="kelp">+20%</Badge>
      <Badge tone="dusk">VERY HARD</Badge>
      <Badge tone="brass">x5 VALUE</Badge>
      <Badge>Joined</Badge>
      <Badge tone="plain">Locked</Badge>
    </Section>
  );
};

const Progress = () => {
  // Steps through 0 to 8, both ends of a bar with a maximum of 8: after 8 comes (8 + 1) % 9 = 0.
  const value = useSignal(3);
  // The deadlines are worked out while drawing, so "Next", which redraws this component, also
  // moves them into the future again. 90_061_000 ms is one day, one hour, one minute and one
  // second, which puts a value in each unit; 754_000 ms reads "12:34" in the short countdown
  // format.
  return (
    <Section title="Progress, time, switch">
      <ProgressBar of="Ships" value={value.value} max={8} />
      <ProgressBar of="Ships" value={450} max={600} color="dusk" label="450/600" />
      <ProgressBar of="Ships" value={8} max={8} color="brass" />
      <ProgressBar of="Ships" value={35} max={100} color="sea" label="" />
      <Button look="secondary" size="small" onClick={() => (value.value = (value.value + 1) % 9)}>
        Next
      </Button>
      <TimerBadge until={Date.now() + 90_061_000} />
      <TimerBadge until={Date.now() + 754_000} format={formatCountdownShort} />
      <TimerBadge until={Date.now() + 5_000_000} small />
      <Switches />
      <Spinner />
      <input type="text" placeholder="tap to type" aria-label="Name" />
      <select aria-label="Language">
        <option>English</option>
        <option>Deutsch</option>
      </select>
    </Section>
  );
};

/**
 * One signal drives both switches in opposite directions: turning Haptics on stores false, which
 * turns Sound off. As a component of its own it is redrawn without Progress, whose deadlines
 * therefore stay where they are.
 */
const Switches = () => {
  const on = useSignal(true);
  return (
    <>
      <Switch label="Sound" checked={on.value} onChange={(checked) => (on.value = checked)} />
      <Switch label="Haptics" checked={!on.value} onChange={(checked) => (on.value = !checked)} />
    </>
  );
};

/**
 * Ribbon and CountBubble sit inside a Card because they are placed against a positioned parent.
 * The counts show both forms of the bubble: 4 appears as it is, 120 as "99+".
 */
const Rewards = () => (
  <Section title="Rewards">
    <RewardCell icon={RESOURCE_ICONS.gem}>×50</RewardCell>
    <RewardCell icon={RESOURCE_ICONS.coin} expiring>
      ×1500
    </RewardCell>
    <RewardCell icon={RESOURCE_ICONS.present} />
    <Card>
      <Ribbon>Most popular</Ribbon>
      <Chest type="gold" />
    </Card>
    <Card>
      <Ribbon tone="kelp">Equipped</Ribbon>
      <CountBubble count={120} />
      <Chest type="wood" pulsing />
    </Card>
    <Card>
      <CountBubble count={4} />
      <Chest type="supergold" />
    </Card>
    <DoneMark />
    <LockMark />
  </Section>
);

/**
 * The names try the row's limits: one is very long, one is empty. "Champion" and "Rookie1" take
 * the two ways through the tier check in levelBadges.tsx, the single name and the name with a
 * step.
 */
const People = () => (
  <Section title="People">
    <Avatar src={cannedAvatarPath(5)} size={64} color="#ff9500" />
    <Avatar src={cannedAvatarPath(12)} size={48} color="#3498db" />
    <Avatar src={cannedAvatarPath(22)} size={40} />
    <LeagueBadge tierId="Champion" />
    <LeagueBadge tierId="Rookie1" size="sm" />
    <div class={styles.list}>
      <LeaderboardRow {...player(0, "Barnacle Bea", 12_450)} isMe={false} zone="promote" />
      <LeaderboardRow
        {...player(1, "Captain Longbeard of the Seven Seas", 9_820)}
        isMe={false}
        zone="promote"
      />
      <LeaderboardRow {...player(2, "", 8_100)} isMe={false} />
      <LeaderboardRow {...player(3, "Me", 7_005)} isMe />
      <LeaderboardRow {...player(28, "Soggy Pete", 12)} isMe={false} zone="demote" />
    </div>
  </Section>
);

const Dice = () => {
  // Runs from 1 to 4 and round again: 4 % 4 + 1 is 1, so 0 doesn't occur.
  const level = useSignal(1);
  // Shared by the still preview and the large one, so both show the same model and texture and
  // differ in size, movement and level.
  const strawberry = {
    modelUrl: "/assets/dice-skins/dice.glb",
    textureUrl: "/assets/dice-skins/Fruit/Strawberry/DiceUV.png",
  };
  return (
    <Section title="Dice">
      <DicePicture thumbUrl="/assets/dice-skins/Fruit/Strawberry/thumb.png" size={72} />
      <DicePicture bodyColor="#3b82f6" dotsColor="#fff" size={72} />
      <DicePicture size={72} />
      <DicePreview {...strawberry} still size={72} />
      <DicePreview
        modelUrl="/assets/dice-skins/dice.glb"
        still
        size={72}
        bodyColor="#3b82f6"
        dotsColor="#fff"
      />
      <DicePreview modelUrl="/assets/no.glb" still size={72} />
      <DicePreview {...strawberry} size={180} upgradeLevel={level.value} />
      <Button size="small" onClick={() => (level.value = (level.value % 4) + 1)}>
        Level {level.value}
      </Button>
    </Section>
  );
};

/**
 * Each signal starts as true if the address names its layer: `?open=tall` begins with the tall
 * dialog. As the names exclude one another, at most one layer is open at the start; afterwards the
 * buttons set them independently.
 */
const Dialogs = () => {
  const dialog = useSignal(open.value === "dialog");
  const tall = useSignal(open.value === "tall");
  const confirm = useSignal(open.value === "confirm");
  const rewards = useSignal(open.value === "overlay");
  const page = useSignal(open.value === "page");
  const busy = useSignal(open.value === "busy");
  // Takes the loading overlay away after two seconds, since nothing on it is wired here to close
  // it. With `?open=busy` the timer writes true over true, which changes nothing, so the overlay
  // stays for as long as one wants to look at it. The cleanup stops a timer that is still running
  // when the section goes.
  useEffect(() => {
    if (!busy.value) return;
    const timer = setTimeout(() => (busy.value = open.value === "busy"), 2000);
    return () => clearTimeout(timer);
  }, [busy.value]);
  // Dialog and ConfirmDialog receive the signal itself and can close by writing to it.
  // FullScreenOverlay and FullScreenPage get a plain boolean, so a tap or the back button has to
  // write the signal here.
  return (
    <Section title="Dialogs">
      <Button onClick={() => (dialog.value = true)}>Dialog</Button>
      <Button onClick={() => (tall.value = true)}>Tall dialog</Button>
      <Button onClick={() => (confirm.value = true)}>Confirm</Button>
      <Button onClick={() => (rewards.value = true)}>Overlay</Button>
      <Button onClick={() => (page.value = true)}>Page</Button>
      <Button onClick={() => (busy.value = true)}>Busy</Button>
      <Dialog
        open={dialog}
        title="Daily Ship Chests"
        footer={
          <Button look="primary" onClick={() => (dialog.value = false)}>
            Got It!
          </Button>
        }
      >
        <p>Sink enemy ships to unlock up to 3 chests every day.</p>
      </Dialog>
      <Dialog open={tall} title="Allgemeine Einstellungen für die Privatsphäre">
        {Array.from({ length: 30 }, (_, line) => (
          <p key={line}>Line {line + 1} of a long text that has to be scrolled.</p>
        ))}
      </Dialog>
      <ConfirmDialog
        open={confirm}
        title={Loc.get("PlatformGame", "concede_game_title")}
        body={Loc.get("PlatformGame", "concede_game_body")}
        confirmLabel={Loc.get("PlatformGame", "concede_game_confirm")}
        cancelLabel={Loc.get("PlatformGame", "keep_playing")}
        onConfirm={() => {}}
      />
      <FullScreenOverlay open={rewards.value} label="Rewards!" confetti onTap={() => (rewards.value = false)}>
        <Cheer>Rewards!</Cheer>
        <div class={styles.prizes}>
          <RewardCell icon={RESOURCE_ICONS.gem} index={0}>
            ×50
          </RewardCell>
          <RewardCell icon={RESOURCE_ICONS.coin} index={1}>
            ×1500
          </RewardCell>
          <RewardCell icon={RESOURCE_ICONS.xp} index={2}>
            ×20
          </RewardCell>
        </div>
        <p>Tap to continue</p>
      </FullScreenOverlay>
      <FullScreenPage open={page.value} label="Page">
        <PageHeader title="Page" left={<BackButton onClick={() => (page.value = false)} />} />
      </FullScreenPage>
      {busy.value && <LoadingOverlay message="Restoring purchases..." />}
    </Section>
  );
};

/**
 * The sections are separate components so that a signal read in one, such as the count in Wallet,
 * redraws that section and not the whole page.
 */
const Gallery = () => (
  <main class={styles.page}>
    <PageHeader
      title="Gallery"
      left={
        <Button look="icon" aria-label="Back">
          <img src="/assets/common/BackIcon.svg" alt="" width={22} height={22} />
        </Button>
      }
      right={
        <Button look="icon" aria-label="Help">
          <img src="/assets/common/HelpIcon.svg" alt="" width={22} height={22} />
        </Button>
      }
    />
    <Buttons />
    <Wallet />
    <Progress />
    <Rewards />
    <People />
    <Dice />
    <Dialogs />
    <EmptyState>No events right now. Come back soon!</EmptyState>
  </main>
);

// Has to finish before the first drawing: ConfirmDialog's texts, LeagueBadge and the marks call
// Loc.get while they are drawn. If loading fails, the module stops here and nothing is rendered.
await Loc.load();
// The `!` checks nothing at run time, so the page must contain an element with the id `app`.
// leaveTop in modal.ts looks for the same id.
render(<Gallery />, document.getElementById("app")!);
