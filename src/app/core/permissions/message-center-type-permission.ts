import { ActivatedRouteSnapshot } from '@angular/router';
import { Privileges } from '../constants/privileges';

const needed: Readonly<Record<string, Privileges>> = {
  broadcast: Privileges.sendBroadcaseMessage,
  masked: Privileges.sendMaskedMessage,
  archived: Privileges.showArchive,
};

/** The privilege that a list or a bulk message of this `type` needs; the rest is open to all. */
export function messageCenterTypePermission(
  route: Pick<ActivatedRouteSnapshot, 'params'>,
): Privileges | undefined {
  const type = String(route.params['type']);
  return Object.hasOwn(needed, type) ? needed[type] : undefined;
}
