/*
 * Returns one self-calling function as text, with the options written in as its argument, to be
 * run inside the form page. It resets the flags of the last form, adds the app's elements and
 * hangs up listeners that store the user's choices as flags in local storage, where the app reads
 * them. An attribute on the form tracks the answers: the user's input marks them as unsaved, a
 * draft click as being saved, and Back asks first while either mark is there. The popup and the
 * call notice are only created here and are shown later by add-on scripts.
 */
import { AppConstants } from '../../../core/constants/app-constants';
import { draftButton, formContainer, hidePopup, literal } from './script-pieces';

/**
 * The page script and the stylesheet take the same object, so one set of options keeps the
 * elements and their looks in step.
 */
export interface InAppOptions {
  /** Back asks before it leaves. */
  exitConfirm: boolean;
  /** The message bar starts lower. */
  clearButtonHide: boolean;
  /** Markup, like the message. */
  pageHeading: string;
  /**
   * Markup for the bar below the header.
   */
  message: string;
  /** The form is read-only. */
  isFormViewFrame: boolean;
  /**
   * Together with the question on leaving, this makes the script put an extra step into the page's
   * history, so that the phone's Back reaches it.
   */
  isAndroid: boolean;
  /**
   * Read by the stylesheet only, for the strip under the header.
   */
  hasHeaderImage: boolean;
  /**
   * Added to the two buttons of the session popup as plain text, unlike the heading and the
   * message.
   */
  labels: { logoutLabel: string; continueSessionLabel: string };
}

/** Adds the header, the message bar, the session popup and the notice of a call to a form page. */
export function pageScript(options: InAppOptions): string {
  // The header doubles as the mark that the flags belong to this page, so they are reset before it
  // is added. On Android, Back goes from the second history step to the first; the handler pushes
  // the second again and then asks, so a user who stays has a step left for the next press. While
  // the session warning shows, taps on the body are ignored and only its button keeps the session
  // going. Otherwise any tap, key or input asks to extend the session and hides the popup.
  // `isAsking` keeps a second Back from opening another question.
  return `((options) => {
  // Phones report some loads twice.
  if (document.getElementById('form-header')) return;
  const flag = (name, value) => localStorage.setItem(name, value);
  const all = (selector) => document.querySelectorAll(selector);
  const make = (tag, properties, ...children) => {
    const element = Object.assign(document.createElement(tag), properties);
    element.append(...children);
    return element;
  };
  const button = (id, text, onclick, className = '') =>
    make('button', { id, className, onclick, type: 'button' }, text);
  const ask = async (text, popup) => {
    // The page of a server's error has no dialogs, and Back must work there too.
    if (typeof Swal === 'undefined') return confirm(text);
    const answer = await Swal.fire({
      title: 'Are you sure?',
      text,
      icon: 'warning',
      showCancelButton: true,
      confirmButtonText: 'Ok',
      cancelButtonText: 'Cancel',
      customClass: {
        popup,
        confirmButton: 'swal-button--confirm',
        cancelButton: 'swal-button--cancel swal-send-submit-cancel-btn',
      },
    });
    return answer.isConfirmed;
  };

  flag('closeButton', ' ');
  flag('forceLogout', 'false');
  flag('sessionClear', 'false');
  flag('isSessionTimeOutWarningShowing', 'false');
  flag('videobtn', '');
  flag('clearForm', '');

  const form = document.getElementById(${literal(formContainer)});
  // Not what the page does by itself. A signature is only drawn.
  for (const name of ['input', 'change', 'pointerup']) {
    form?.addEventListener(name, ({ isTrusted }) => {
      if (isTrusted) form.dataset.answers = 'unsaved';
    }, true);
  }

  let isAsking = false;
  const goBack = async () => {
    if (isAsking) return;
    flag('closeButton', ' ');
    if (options.exitConfirm && form?.dataset.answers) {
      const text = 'Going back will exit this form. Are you sure you want to leave your form?';
      isAsking = true;
      const leaves = await ask(text, 'close-form');
      isAsking = false;
      if (!leaves) return flag('closeButton', 'stay');
      if (options.isAndroid) window.Android?.customBackButton();
    }
    flag('closeButton', 'close');
  };
  if (options.isAndroid && options.exitConfirm) {
    // The phone's Back closes a page without history at once, so it gets a step to take back.
    history.replaceState({ formStep: 'first' }, '');
    history.pushState({ formStep: 'second' }, '');
    addEventListener('popstate', ({ state }) => {
      // A link within the page comes here too.
      if (!state?.formStep) return;
      if (state.formStep === 'first') history.pushState({ formStep: 'second' }, '');
      void goBack();
    });
  }
  const header = make('header', { id: 'form-header' },
    button('back-div', make('span', { id: 'back-label' }, 'Back'), goBack),
    make('span', { className: 'form-heading', innerHTML: options.pageHeading }));
  all('#message-bar').forEach((earlier) => earlier.remove());
  const bar = make('div', { id: 'message-bar' },
    make('span', { innerHTML: options.message }),
    make('div', { id: 'message-save-as-draft' }));
  document.body.prepend(header, bar);

  if (options.isFormViewFrame) {
    all('form').forEach((form) => form.classList.add('read-only-form'));
    all('#form_container .button_text').forEach((submit) => (submit.disabled = true));
  } else {
    bar.append(button('manage-role-btn', 'Clear Form', async () => {
      if (await ask('You are going to clear this Form', 'clear-form')) flag('clearForm', 'true');
    }));
  }

  document.body.append(make('div', { id: 'backdrop' },
    make('div', { id: 'popup-div', role: 'alert' },
      make('div', { id: 'popup-text-div' }),
      make('div', { id: 'popup-buttons-div' },
        button('logout-session', options.labels.logoutLabel, () => flag('forceLogout', 'true')),
        button('continue-session', options.labels.continueSessionLabel, () => flag('sessionClear', 'true'))))));
  for (const name of ['click', 'keypress', 'input']) {
    document.body.addEventListener(name, () => {
      if (localStorage.getItem('isSessionTimeOutWarningShowing') === 'true') return;
      flag('sessionClear', 'true');
      ${hidePopup}
    });
  }

  const draft = document.getElementById(${literal(draftButton)});
  // Before the page's own listener, which sends the time along.
  draft?.addEventListener('click', () => {
    all('.saveasdrafttime').forEach((field) => (field.value = new Date().toLocaleString()));
    draft.value = 'Saving...';
    draft.style.opacity = '0.5';
    if (form) form.dataset.answers = 'saving';
  }, true);

  const callText = make('div', { id: 'video-notify-cntnt', className: 'video_notify_cntnt' });
  const callButton = (id, text, look) => button(id, text, () => {
    flag('videobtn', id);
    notice.style.display = 'none';
    callText.replaceChildren();
  }, 'vid-btn ' + look);
  const notice = make('div', { id: 'video-call-notify-cnt' },
    make('div', { id: 'video-call-notify', className: 'video_call_notify' }, callText,
      make('div', { className: 'video_notify_btns' },
        callButton(${literal(AppConstants.acceptCall)}, 'Accept', 'vid-btn-success'),
        callButton('rejectCall', 'Reject', 'vid-btn-danger'))));
  document.body.append(notice);
})(${literal(options)});`;
}
