import { ApiEndpoints } from '../../src/app/core/constants/api-endpoints';
import { AppConstants } from '../../src/app/core/constants/app-constants';
import { SocketEvents } from '../../src/app/core/constants/socket-events';
import type { BannerAlertEvent } from '../../src/app/shell/home/banner-alerts';
import type { Area } from '../area';
import type { Platform } from '../platform';
import type { Banner } from '../world/banners';

export const banners: Area = {
  routes: [
    {
      method: 'GET',
      endpoint: ApiEndpoints.getAlertMessage,
      // Every client gets them all and picks those for its user's clinic and sites.
      answer: (_call, { world }) => world.banners.map(onTheWire),
    },
  ],
};

/** Puts up a banner, or a new version of one, for everybody who is signed in. */
export function publishBanner(platform: Platform, banner: Banner): void {
  remove(platform, banner.id);
  platform.world.banners.push(banner);
  announce(platform, { bannerId: banner.id, status: 'active', data: [onTheWire(banner)] });
}

export function withdrawBanner(platform: Platform, id: number): void {
  remove(platform, id);
  announce(platform, { bannerId: id, status: AppConstants.removeStatus, data: [] });
}

function remove({ world }: Platform, id: number): void {
  const index = world.banners.findIndex((banner) => banner.id === id);
  if (index >= 0) {
    world.banners.splice(index, 1);
  }
}

function announce({ world, sockets }: Platform, change: BannerAlertEvent): void {
  world.people.forEach((person) =>
    sockets.send(person, SocketEvents.bannerAlertWithPolling, change),
  );
}

function onTheWire(banner: Banner) {
  return {
    bannerid: banner.id,
    subject: banner.subject,
    description: percentEncode(banner.text),
    alert_type: AppConstants.alertTypes[banner.kind],
    start_date_formated: banner.startsOn,
    branchesToShow: banner.tenantIds,
    assignedSites: banner.siteIds.join(','),
  };
}

/** The old encoding of web pages: "%E9" for a character up to U+00FF, "%u2019" for any other. */
function percentEncode(text: string): string {
  return text.replace(/[^\w@*+./-]/g, (unit) => {
    const code = unit.charCodeAt(0).toString(16).toUpperCase();
    return code.length > 2 ? `%u${code.padStart(4, '0')}` : `%${code.padStart(2, '0')}`;
  });
}
