/*
 * Shows the skeleton loader with a count of five and avatars, and with a count of three in its
 * chat type.
 */
import { SkeletonType } from '../../../src/app/core/constants/enumerations';
import { SkeletonLoaderComponent } from '../../../src/app/shared-ui/skeleton-loader/skeleton-loader-component';
import type { GalleryStates } from '../state';

export const states: GalleryStates = {
  list: { component: SkeletonLoaderComponent, inputs: { count: 5, avatar: true } },
  chat: { component: SkeletonLoaderComponent, inputs: { count: 3, type: SkeletonType.CHAT } },
};
