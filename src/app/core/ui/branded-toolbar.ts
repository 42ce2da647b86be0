import { getCssVariable } from '../config/css-variable';
import { AppConstants } from '../constants/app-constants';
import type { InAppBrowserOptions } from '../device/in-app-browser';
import type { TextService } from './text-service';

/** The in-app browser's bar in the brand's colour, with the way back in place of the URL. */
export function brandedToolbar(texts: TextService): InAppBrowserOptions {
  return {
    location: false,
    toolbarcolor: getCssVariable('--ion-color-primary'),
    closebuttoncaption: texts.translate('BUTTONS.BACK_TO_APP'),
    closebuttoncolor: AppConstants.whiteColor,
    navigationbuttoncolor: AppConstants.whiteColor,
    zoom: false,
  };
}
