// A form on the forms server. In a frame it talks to the app by messages, in a phone's in-app
// browser by flags in its local storage.

const keys = JSON.parse(document.body.dataset.messageKeys);
const form = document.forms[0];
const draftButton = document.getElementById('save_as_draft_submit_form');
const formError = document.getElementById('form_error');
const draftFlag = 'saveAsDraftOnSessionTimeOut';
const submitButton = form.querySelector('button.button_text');
/**
 * Set by setBusy while a request runs. The buttons are only marked aria-disabled, which still lets
 * clicks through, so both handlers must check this flag themselves.
 */
let isBusy = false;
/**
 * The answers as answersNow gave them at load or at the last saved draft; whatever differs from
 * this string counts as unsaved.
 */
let savedAnswers;
let isUnsaved = false;

function setBusy(busy) {
  isBusy = busy;
  for (const button of [draftButton, submitButton]) button.ariaDisabled = String(busy);
}

function tell(message) {
  if (parent !== window) parent.postMessage(message, '*');
}

/**
 * One string for all answers, so that two moments can be compared with !==. File inputs join by
 * their value, which changes when another file name is chosen.
 */
function answersNow() {
  const files = [...form.querySelectorAll('[type="file"]')].map(({ value }) => value);
  return JSON.stringify([window.fieldValues(), files]);
}

function tellUnsaved() {
  // A message goes out only when the state flips: the first letter typed sends 1, the next sends
  // nothing, and deleting both sends 0. After a submit the form has left the page, and late events
  // must not report it as unsaved again.
  if (!form.isConnected || isUnsaved === (answersNow() !== savedAnswers)) return;
  isUnsaved = !isUnsaved;
  tell(`${keys.iframeUnsaved}=${Number(isUnsaved)}`);
}

function showErrors(errors) {
  // Goes through every field, not just the faulty ones, so that an empty errors object wipes the
  // messages of the last attempt.
  for (const field of document.querySelectorAll('[data-field]')) {
    field.querySelector('.error').textContent = errors[field.dataset.field] ?? '';
  }
  // The first key the server lists gets the focus. Without errors the selector looks for
  // "undefined", finds no field, and the optional chain skips the focus.
  const first = document.querySelector(`[data-field="${Object.keys(errors)[0]}"]`);
  first?.querySelector('input:not([type="hidden"]), select, textarea, button').focus();
}

/** The server's answer, or nothing when the page has said why not. */
async function send(action) {
  const body = new FormData();
  body.set('action', action);
  window.fieldValues().forEach(({ id, value }) => body.set(id, value));
  for (const { id, files } of form.querySelectorAll('[type="file"]')) {
    if (files.length) body.set(id, files[0]);
  }
  setBusy(true);
  formError.textContent = '';
  try {
    const response = await fetch(location.href, { method: 'POST', body });
    // An answer that is no JSON throws here and ends in the same message as a lost connection.
    const answer = await response.json();
    showErrors(answer.errors ?? {});
    if (response.ok) return answer;
    formError.textContent = answer.message;
  } catch {
    formError.textContent = "We couldn't reach the server. Your answers are still here: try again.";
  } finally {
    setBusy(false);
  }
  return undefined;
}

form.addEventListener('submit', async (event) => {
  event.preventDefault();
  if (isBusy) return;
  tell(keys.loaderOnSubmitForm);
  const answer = await send('submit');
  // Comes before the answer is checked, so that the loader also goes away when the server refuses
  // the form.
  tell(keys.hideFormSubmitLoader);
  if (!answer) return;
  tell(`${keys.iframeUnsaved}=0`);
  form.replaceWith(Object.assign(document.createElement('h1'), { textContent: answer.message }));
  tell(keys.scrollTopformsubmit);
  if (answer.isEdit) tell({ AllowEditFormSubmitted: true });
});

draftButton.addEventListener('click', async () => {
  if (isBusy) return;
  // Taken before sending, because people can go on typing meanwhile. If "a" is sent and the field
  // holds "ab" when the reply comes, "a" becomes the saved state and the form still counts as
  // unsaved.
  const sentAnswers = answersNow();
  const isSaved = await send('draft');
  if (isSaved) savedAnswers = sentAnswers;
  tellUnsaved();
  draftButton.value = 'Save As Draft';
  draftButton.style.opacity = '';
  // In a frame of another site the storage may be closed.
  if (isSaved && parent === window && localStorage.getItem(draftFlag) === '0') {
    // Only a flag that stands at '0' turns to '1', and only after the server took the draft.
    localStorage.setItem(draftFlag, '1');
  }
});

// The scripts of the fields may fill in something by themselves first.
addEventListener('load', () => {
  savedAnswers = answersNow();
  tell(`${keys.iframeUnsaved}=0`);
  // Clicks and released pointers are watched too, since a value set by a script fires neither
  // input nor change. The timeout lets the other handlers of the same event finish before the
  // answers are compared.
  for (const event of ['input', 'change', 'click', 'pointerup']) {
    document.addEventListener(event, () => setTimeout(tellUnsaved));
  }
});
tell(`${keys.iframeLanguage}=${document.documentElement.lang}`);
// Spaces travel as plus signs: "Intake Form" becomes "Intake+Form". A real plus is already %2B by
// then, so the two can't be confused.
tell(`${keys.iframePageTitle}=${encodeURIComponent(document.title).replaceAll('%20', '+')}`);
// An observer also reports once when it starts, which gives the frame its first height.
new ResizeObserver(() => tell(`${keys.iframeHeight}=${document.body.offsetHeight}`)).observe(
  document.body,
);

/** As much of the real pages' dialogs as the app's own script uses. */
window.Swal = {
  // Resolves once the dialog closes, by whatever way. Only the confirm button leaves 'confirmed'
  // as the return value, so the cancel button and the Escape key both give isConfirmed false.
  fire({ title, text, confirmButtonText, cancelButtonText, customClass = {} }) {
    const make = (tag, className, textContent = '') =>
      Object.assign(document.createElement(tag), { className, textContent });
    const dialog = make('dialog', `swal2-center ${customClass.popup}`);
    const confirm = make('button', customClass.confirmButton, confirmButtonText);
    const cancel = make('button', customClass.cancelButton, cancelButtonText);
    const actions = make('div', 'swal2-actions buttons');
    actions.append(confirm, cancel);
    dialog.append(make('h2', '', title), make('p', '', text), actions);
    confirm.onclick = () => dialog.close('confirmed');
    cancel.onclick = () => dialog.close();
    document.body.append(dialog);
    dialog.showModal();
    return new Promise((resolve) => {
      dialog.onclose = () => {
        dialog.remove();
        resolve({ isConfirmed: dialog.returnValue === 'confirmed' });
      };
    });
  },
};
