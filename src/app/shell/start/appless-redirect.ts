import { RoutePaths } from '../../core/constants/route-paths';

/** Links that open one item without an account. The last is the start of two others. */
const applessPaths = [
  RoutePaths.applessURLPathMessage,
  RoutePaths.applessURLPathDoc,
  RoutePaths.applessURLPathForm,
  RoutePaths.applessURLPathVideo,
  RoutePaths.applessURLPathDownload,
  RoutePaths.applessURLPathVisitView,
  RoutePaths.appLessUserConsent,
  RoutePaths.appLess,
];

/** Where in the app an address with such a link leads, with the link's own query. */
export function applessRedirect(address: string): string | undefined {
  const path = applessPaths.find((candidate) => address.includes(candidate));
  return path && path + address.split(path)[1];
}
