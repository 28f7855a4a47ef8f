import type { Json } from "../../core/records";
import type { ServiceAnswer } from "../../core/transport";
import { BaseSocialCommand, readVerdict } from "./socialCommand";

/** The service tells these requests apart by the one key that each brings. */
abstract class BaseNotificationCommand extends BaseSocialCommand<ServiceAnswer> {
  constructor(ownBody: Json) {
    super("Notifications", ownBody);
  }

  parseResponse(answer: Json): ServiceAnswer {
    return readVerdict(answer, 0);
  }
}

export class ClearBadgeCommand extends BaseNotificationCommand {
  constructor() {
    super({ ClearBadge: {} });
  }
}

export class RegisterNotificationTokenCommand extends BaseNotificationCommand {
  constructor(token: string) {
    super({ Register: { Token: token } });
  }
}

/** Asks for a push message to this device after that many seconds. */
export class SendTestNotificationCommand extends BaseNotificationCommand {
  constructor(title: string, body: string, delay: number) {
    super({ TestNotif: { Title: title, Body: body, Delay: delay } });
  }
}
