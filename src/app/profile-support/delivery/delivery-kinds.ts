/*
 * Holds the two delivery lists as data, so that tiles, requests and activity logs draw on one
 * description of each. The tile page shows the entries in array order, and the list page finds its
 * own entry through the type segment of its route.
 */
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { RoutePaths } from '../../core/constants/route-paths';

/** The two lists. `type` is the last segment of `path`, `deliveryStatus` the server's filter. */
export const deliveryKinds = [
  {
    type: AppConstants.deliveryTypes.pending,
    path: RoutePaths.pendingDeliveries,
    subHead: 'LABELS.PENDING_DELIVERY',
    deliveryStatus: AppConstants.InProgress,
    activity: {
      type: ActivityNames.pendingDelivery,
      name: ActivityNames.viewPendingDelivery,
      des: { data: {}, desConstant: ActivityNames.viewPendingDeliveryDes },
    },
  },
  {
    type: AppConstants.deliveryTypes.completed,
    path: RoutePaths.completedDeliveries,
    subHead: 'LABELS.COMPLETED_DELIVERY',
    deliveryStatus: AppConstants.completed,
    activity: {
      type: ActivityNames.completedgDelivery,
      name: ActivityNames.viewCompletedDelivery,
      des: { data: {}, desConstant: ActivityNames.viewCompletedDeliveryDes },
    },
  },
] as const;

/**
 * Either of the two entries with their readonly shape, so an edit to the array changes this type
 * too.
 */
export type DeliveryKind = (typeof deliveryKinds)[number];

/**
 * An unknown or null segment gives undefined.
 */
export function deliveryKindOf(segment: string | null): DeliveryKind | undefined {
  return deliveryKinds.find(({ type }) => type === segment);
}
