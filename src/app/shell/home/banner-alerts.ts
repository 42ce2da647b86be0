import { AppConstants } from '../../core/constants/app-constants';
import { decodePercent } from '../../core/helpers/decode-percent';
import { isBlank } from '../../core/helpers/blank';
import { multiKeyComparator, toNumberArray } from '../../core/helpers/lists';

/** A banner of the organisation, as the server sends it. */
export interface BannerAlert {
  bannerid: number | string;
  subject: string;
  /** Percent-encoded markup. */
  description: string;
  alert_type: string;
  start_date_formated: string;
  /** Organisations for whose people the banner is meant. */
  branchesToShow: readonly (number | string)[] | string;
  /** Sites for whose people it is meant, "7,9". */
  assignedSites: string;
}

export interface ShownBanner extends BannerAlert {
  /** Markup, not yet cleaned. */
  message: string;
  /** There is more of it than the strip has room for. */
  showMore: boolean;
}

/** A banner was put up, changed or taken down while the user looks on. */
export interface BannerAlertEvent {
  bannerId?: number | string | null;
  status?: string;
  /** The banner as it is now. */
  data?: readonly BannerAlert[] | null;
}

export interface BannerReader {
  tenantId: number;
  siteIds: readonly number[];
}

const newestFirst = multiKeyComparator([
  { name: 'start_date_formated', reverse: true },
  { name: 'alert_type', reverse: true },
]);

const roomFor = { description: 50, subject: 30 };

/** The banners that are meant for this reader, the newest first. */
export function formatBannerData(
  banners: readonly BannerAlert[],
  { tenantId, siteIds }: BannerReader,
): ShownBanner[] {
  return banners
    .filter(
      ({ branchesToShow, assignedSites }) =>
        toNumberArray(branchesToShow).includes(Number(tenantId)) &&
        toNumberArray(assignedSites).some((id) => siteIds.includes(id)),
    )
    .sort(newestFirst)
    .map((banner) => {
      const subject = banner.subject ?? '';
      const description = banner.description ?? '';
      return {
        ...banner,
        message: decodePercent(description),
        showMore: description.length > roomFor.description || subject.length > roomFor.subject,
      };
    });
}

/** The list after an event, or nothing when the event names no banner. */
export function withBannerEvent(
  banners: readonly BannerAlert[],
  event: BannerAlertEvent | null | undefined,
): readonly BannerAlert[] | undefined {
  if (isBlank(event?.bannerId)) return undefined;
  const others = banners.filter(({ bannerid }) => Number(bannerid) !== Number(event?.bannerId));
  const current = event?.status === AppConstants.removeStatus ? undefined : event?.data?.[0];
  return current ? [...others, current] : others;
}
