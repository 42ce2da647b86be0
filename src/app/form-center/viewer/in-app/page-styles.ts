/*
 * Returns the stylesheet for what the page script adds, together with colours for the form page's
 * own buttons. The theme supplies the colours and the address of the strip image, while the
 * options change just that strip and the space above the message. The backdrop, the popup and the
 * call notice start hidden, and the add-on scripts show them with inline styles, which outrank
 * these rules. Ids and classes must match those in the scripts.
 */
import type { InAppBrowserData } from './in-app-browser-data';
import type { InAppOptions } from './page-script';

/** The looks of what `pageScript` adds, and the brand's colours for the page's own buttons. */
export function pageStyles(theme: InAppBrowserData, options: InAppOptions): string {
  // Without an image the rule still gets a valid value, `none`.
  const strip = options.hasHeaderImage ? `url("${theme.headerBottomBg}")` : 'none';
  // Several numbers hang on the header's 56px: the bar's padding of 68 or 76 leaves 12 or 20 below
  // it, and the call notice and the dialogs start at 56. The header also lies one layer above the
  // backdrop, so Back can be reached while a popup shows.
  return `
#form-header {
  position: fixed; inset: 0 0 auto; z-index: 9999; display: flex; align-items: center; gap: 8px;
  height: 56px; padding: 0 16px 0 4px; background: ${theme.headerColor}; color: #fff;
}
#form-header::after {
  content: ''; position: absolute; inset: 100% 0 auto; height: 4px; background-image: ${strip};
}
.form-heading { overflow: hidden; font-weight: 700; white-space: nowrap; text-overflow: ellipsis; }
.form_description { display: none; }
#back-div { min-height: 44px; border: 0; background: none; }
#back-div, #back-label { color: ${theme.backButtonColor}; }
#message-bar {
  display: flex; align-items: center; gap: 8px; font-weight: 700;
  padding: ${options.clearButtonHide ? 76 : 68}px 16px 0;
}
#message-bar > span { flex: 1; contain: paint; overflow-wrap: anywhere; }
#manage-role-btn, #main_body .button_text { border: 0; background: ${theme.submitColor}; color: #fff; }
#save_as_draft_submit_form { border: 0; background: ${theme.draftColor}; color: #fff; }
#backdrop {
  position: fixed; inset: 0; z-index: 9998; display: none; align-items: center;
  justify-content: center; background: rgb(0 0 0 / 45%);
}
#popup-div {
  display: none; width: min(85vw, 360px); padding: 20px; border-radius: 12px; background: #fff;
  text-align: center;
}
#popup-buttons-div { display: none; justify-content: center; gap: 12px; margin-top: 16px; }
#popup-buttons-div > * { min-height: 44px; border: 0; color: #fff; }
#logout-session { background: ${theme.logoutColor}; }
#continue-session { background: ${theme.continueSessionColor}; }
#video-call-notify-cnt { position: fixed; inset: 56px 0 auto; z-index: 9999; display: none; }
.swal2-center { top: 56px; }
.clear-form .swal2-actions, .close-form .swal2-actions { justify-content: center; }
.swal-button--cancel { order: 1; }
.swal-button--confirm {
  order: 2; border: 0; background: #f39834 !important; box-shadow: none !important; color: #fff;
}
.read-only-form { pointer-events: none; }
.read-only-form .button_text, .read-only-form #save_as_draft_submit_form { opacity: 0.5; }`;
}
