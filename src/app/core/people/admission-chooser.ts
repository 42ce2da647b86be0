import { areaToken } from '../areas/lazy-area';

/**
 * The modal that lists a patient's admissions and closes with the chosen one. By itself, since the
 * first load provides it and has no use for modals.
 */
export const ADMISSION_CHOOSER = areaToken<unknown>('admission chooser');
