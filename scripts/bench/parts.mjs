import { areaTimes, measureRounds } from './areas.mjs';
import { calendarTimes } from './calendar.mjs';
import { chatTimes, measureChat, measureDelivery, measureSwitches } from './chat.mjs';
import { fieldTimes } from './fields.mjs';
import { measureLists } from './lists.mjs';
import { measurePreloading, measureSizes, startTimes } from './start.mjs';

/**
 * @typedef {object} Bench what each measurement is given
 * @property {import('@playwright/test').Browser} browser
 * @property {import('../../local-platform/start.ts').RunningPlatform} platform with a fresh world
 * @property {string} galleryUrl
 * @property {() => ReturnType<typeof import('./measure.mjs').coldVisit>} startEmptyApp one cold start
 */

/** `times` are what people wait for, which depends on the machine; `figures` is all else. */
const parts = {
  start: { times: startTimes, figures: [measureSizes, measurePreloading] },
  areas: { times: areaTimes },
  chat: { times: chatTimes, figures: [measureChat] },
  lists: { figures: [measureLists] },
  calendar: { times: calendarTimes },
  fields: { times: fieldTimes },
  memory: { figures: [measureRounds, measureSwitches] },
  delivery: { figures: [measureDelivery] },
};

/** The parts with these names, or all. */
export function partsNamed(names) {
  if (names.some((name) => !(name in parts))) {
    throw new Error(`The parts are: ${Object.keys(parts).join(', ')}.`);
  }
  return Object.entries(parts).filter(([name]) => names.length === 0 || names.includes(name));
}
