/*
 * Serves two SVG silhouettes, one per kind of person, built once when the module loads and wrapped
 * in a new answer on each request.
 */
import { DefaultAvatar } from '../../src/app/core/constants/enumerations';
import type { Area } from '../area';
import { Answer, type Route } from '../server/route';

/** The pictures of people who have none of their own. Images carry no token, so they are open. */
export const avatars: Area = {
  routes: [
    silhouette(DefaultAvatar.PATIENT, '#e9e4f2', '#8672a8'),
    silhouette(DefaultAvatar.CLINICIAN, '#d3e3e7', '#4f8794'),
  ],
};

/**
 * Has to stay a hoisted function declaration, because the table above calls it before this point
 * is reached.
 */
function silhouette(fileName: string, background: string, figure: string): Route {
  const picture =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48" width="96" height="96">' +
    `<path d="M0 0h48v48H0z" fill="${background}"/>` +
    `<g fill="${figure}"><circle cx="24" cy="19" r="8"/><circle cx="24" cy="47" r="17"/></g></svg>`;
  // Browsers may reuse the picture for a day: 86400 seconds.
  const headers = { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' };
  return {
    method: 'GET',
    prefix: '/{clinic}/vorabel/avatars/',
    endpoint: fileName,
    open: true,
    answer: () => new Answer(200, picture, headers),
  };
}
