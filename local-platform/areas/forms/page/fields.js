// What every form page does: read its fields, and let people sign.

function fieldValue({ field: id, type }) {
  // Null for radio, date and time fields, which have no element with the bare id; their cases do
  // not touch it.
  const element = document.getElementById(id);
  const part = (suffix) => document.getElementById(`${id}_${suffix}`).value.trim();
  const padded = (text) => String(text).padStart(2, '0');
  switch (type) {
    case 'checkbox':
      return element.checked ? '1' : '0';
    case 'radio':
      return document.querySelector(`[name="${id}"]:checked`)?.value ?? '';
    case 'file':
      // The flag for an attached file, not the file that was chosen just now.
      return element.dataset.kept;
    case 'date':
      // One filled part is enough to give a value: a lone month 5 becomes "-05-00", which is not
      // mistaken for a blank date.
      return part(1) || part(2) || part(3)
        ? `${part(3)}-${padded(part(1))}-${padded(part(2))}`
        : '';
    case 'time': {
      if (!part(1) && !part(2)) return '';
      // Restored hours are those of a 24-hour clock.
      const hours = Number(part(1));
      // 2 PM gives 14, 12 PM gives 12 and 12 AM gives 0; 14 is kept whatever the half of the day
      // says.
      const ofDay = hours > 12 ? hours : (hours % 12) + (part(4) === 'PM' ? 12 : 0);
      return `${padded(ofDay)}:${padded(part(2))}`;
    }
    default:
      return element.value;
  }
}

window.fieldValues = () =>
  [...document.querySelectorAll('[data-field]')].map(({ dataset }) => ({
    id: dataset.field,
    type: dataset.type,
    value: fieldValue(dataset),
  }));

const signaturePads = [...document.querySelectorAll('[data-type="signature"]')].map((field) => ({
  canvas: field.querySelector('canvas'),
  input: field.querySelector('input'),
  eraser: field.querySelector('.erase'),
}));

window.drawSignatures = () => {
  for (const { canvas, input } of signaturePads) {
    if (!input.value.startsWith('data:image/png')) continue;
    const picture = new Image();
    // The picture can be drawn only after it has loaded, even from a data URL.
    picture.onload = () => canvas.getContext('2d').drawImage(picture, 0, 0);
    picture.src = input.value;
  }
};

for (const { canvas, input, eraser } of signaturePads) {
  const pen = Object.assign(canvas.getContext('2d'), { lineWidth: 3, lineCap: 'round' });
  // Scales from the displayed size to the canvas's own pixels: on a canvas 600 wide but shown 300
  // wide, an offset of 150 becomes 300.
  const pointOf = ({ offsetX, offsetY }) => [
    (offsetX * canvas.width) / canvas.clientWidth,
    (offsetY * canvas.height) / canvas.clientHeight,
  ];
  const keep = (value) => {
    input.value = value;
    // Setting a value by script fires no event, so listeners for changes are told by hand.
    input.dispatchEvent(new Event('change', { bubbles: true }));
  };
  // A tap without movement leaves this false, so it is not kept as a signature.
  let hasStroke = false;
  canvas.addEventListener('pointerdown', (event) => {
    // Capture keeps the stroke going outside the canvas, and its absence tells the move handler
    // that the pointer is merely passing over.
    canvas.setPointerCapture(event.pointerId);
    hasStroke = false;
    pen.beginPath();
    pen.moveTo(...pointOf(event));
  });
  canvas.addEventListener('pointermove', (event) => {
    if (!canvas.hasPointerCapture(event.pointerId)) return;
    hasStroke = true;
    pen.lineTo(...pointOf(event));
    pen.stroke();
  });
  canvas.addEventListener('pointerup', () => hasStroke && keep(canvas.toDataURL()));
  eraser.addEventListener('click', () => {
    pen.clearRect(0, 0, canvas.width, canvas.height);
    keep('');
  });
}
window.drawSignatures();

// A tap before now would miss what still moves, or submit the form past its scripts.
addEventListener('load', () => {
  document.getElementById('form_container').style.visibility = '';
});
