/*
 * Turns one raw message of the form page into an object that holds just the fields the message
 * speaks of. Text is split into a key and a value and matched against the known keys, while any
 * other data is read as an object with a height and a flag for an edited form. Input that matches
 * nothing gives an empty object.
 */
import { AppConstants } from '../../core/constants/app-constants';
import { isNumeric } from '../../core/helpers/blank';
import { decodeOrKeep } from '../../core/helpers/decode-percent';

/** What a message of the form page asks for. */
export interface FrameMessage {
  heights?: { frame: number; overlay: number };
  isEditSubmitted?: boolean;
  scrollsToTop?: boolean;
  isSubmitting?: boolean;
  isUnsaved?: boolean;
  language?: string;
  title?: string;
}

export function readFrameMessage(data: unknown): FrameMessage {
  if (typeof data === 'string') return readText(data);
  const record = Object(data) as { formIframeHeight?: unknown; AllowEditFormSubmitted?: unknown };
  // A missing or unreadable height becomes NaN, which fails the comparison below, so no heights
  // are reported. A height of 400 gives a frame of 400 and an overlay of 460, while the same
  // number sent as text gives 420 and 460.
  const height = Number(record.formIframeHeight);
  return {
    ...(height > 0 && { heights: { frame: height, overlay: height + 60 } }),
    ...(!!record.AllowEditFormSubmitted && { isEditSubmitted: true }),
  };
}

function readText(text: string): FrameMessage {
  // Text without an equals sign gets an empty value, so the cases below can work on a string.
  const [key, value = ''] = text.split('=');
  switch (key) {
    case AppConstants.iframeHeight:
      return isNumeric(value)
        ? { heights: { frame: Number(value) + 20, overlay: Number(value) + 60 } }
        : {};
    case AppConstants.scrollTopformsubmit:
      return { scrollsToTop: true };
    case AppConstants.loaderOnSubmitForm:
      return { isSubmitting: true };
    case AppConstants.hideFormSubmitLoader:
      return { isSubmitting: false };
    case AppConstants.iframeUnsaved:
      return { isUnsaved: value === '1' };
    case AppConstants.iframeLanguage:
      return { language: value || 'en' };
    case AppConstants.iframePageTitle:
      // Before decoding, so that a plus sign of the title itself stays one.
      return { title: decodeOrKeep(value.replaceAll('+', ' ')) };
    default:
      return {};
  }
}
