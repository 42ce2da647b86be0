// A downloaded form hands its values to the app that shows it, which keeps them on the phone.

const signatureLog = document.getElementById('signature_log');
let autosave;

window.getFormData = (manualSave) => {
  clearTimeout(autosave);
  // The log travels as a field too, because only fields are put back when the form is reopened.
  const log = { id: signatureLog.id, type: 'text', value: signatureLog.value };
  const formData = [...window.fieldValues(), log];
  parent.postMessage({ formData, eSignatureLogs: log.value, manualSave }, '*');
};

function saveSoon() {
  clearTimeout(autosave);
  autosave = setTimeout(() => window.getFormData(false), 300);
}

document.addEventListener('change', ({ target }) => {
  if (target.closest('[data-type="signature"]')) {
    const action = target.value ? 'signed' : 'erased';
    signatureLog.value += `${target.id} ${action} ${new Date().toISOString()};`;
  }
  saveSoon();
});
// A field reports its change only when it is left, which is too late for a phone that is put away.
document.addEventListener('input', saveSoon);

document.forms[0].addEventListener('submit', (event) => {
  event.preventDefault();
  window.getFormData(true);
});

addEventListener('load', () => parent.postMessage({ formLoaded: true }, '*'));
