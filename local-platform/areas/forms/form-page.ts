/*
 * Builds the whole HTML document of one form as a string, from its definition, the answers to show
 * and the person who reads it. `formPage` puts together the head, the fields and the buttons; for
 * each field `fieldMarkup` makes the label, the wrapper and the place for an error, and
 * `controlMarkup` the input itself. The ids and data attributes written here are how
 * `page/fields.js` finds the values again, so the two have to change together. Labels, names and
 * answers go through `escape` before they enter the markup.
 */
import { AppConstants } from '../../../src/app/core/constants/app-constants';
import { escapeMarkup as escape } from '../../server/choice-page';
import { Answer } from '../../server/route';
import { nameFor } from '../../world/names';
import type { Person } from '../../world/people';
import type { World } from '../../world/world';
import type { FormDefinition, FormField } from './definitions';
import type { Answers } from './entries';

export interface PageContent {
  definition: FormDefinition;
  answers: Answers;
  patientId?: number;
  reader: Person;
  /** Such a page talks only to the app that shows it. */
  isOffline?: boolean;
  /** Staff fill in their part, and the form then goes to its recipient. */
  isHandOver?: boolean;
}

export function assetUrl(world: World, name: string): string {
  return world.links.to('forms', `assets/${name}`);
}

/** The page of a form, for the frame, the in-app browser and the phone's store alike. */
export function formPage(world: World, content: PageContent): Answer {
  const { definition, answers, patientId, reader, isOffline = false, isHandOver } = content;
  const { iframeHeight, iframeLanguage, iframePageTitle, iframeUnsaved } = AppConstants;
  const { scrollTopformsubmit, loaderOnSubmitForm, hideFormSubmitLoader } = AppConstants;
  // These names travel to the page's scripts as JSON in a body attribute; its quotes have to be
  // escaped there, or they would end the attribute.
  const keys = {
    ...{ iframeHeight, iframeLanguage, iframePageTitle, iframeUnsaved },
    ...{ scrollTopformsubmit, loaderOnSubmitForm, hideFormSubmitLoader },
  };
  // Offline pages have no file fields. A field without an answer is shown empty.
  const fields = definition.fields
    .filter(({ type }) => !isOffline || type !== 'file')
    .map((field) => fieldMarkup(world, field, answers[field.id] ?? ''));
  // A button without a type submits its form, which is wanted for Save, Send and Submit; the draft
  // button is of type "button" so that it does not.
  const buttons = isOffline
    ? `<input type="hidden" id="signature_log" />
       <button class="button_text">Save</button>`
    : `<input type="hidden" class="saveasdrafttime" />
       <input type="button" id="save_as_draft_submit_form" value="Save As Draft" />
       <button class="button_text">${isHandOver ? 'Send' : 'Submit'}</button>`;
  // The reader is passed along because the name is made for the person who looks at it.
  const patient = patientId
    ? `<p>Patient: ${escape(nameFor(world, world.person(patientId), reader))}</p>`
    : '';
  const script = isOffline ? 'offline.js' : 'online.js';

  // The container starts hidden, and `fields.js` shows it once the page has loaded. That script
  // also comes first because it defines `window.fieldValues` and `window.drawSignatures`, which
  // the second can then use.
  const page = `<!doctype html>
<html lang="en">
<head>
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <meta name="referrer" content="no-referrer" />
  <title>${escape(definition.name)}</title>
  <link rel="icon" href="data:," />
  <link rel="stylesheet" href="${assetUrl(world, 'form.css')}" />
</head>
<body id="main_body" data-message-keys="${escape(JSON.stringify(keys))}">
  <main id="form_container" style="visibility: hidden">
    <form novalidate>
      <div><div class="form_description"><h1>${escape(definition.name)}</h1></div>${patient}</div>
      ${fields.join('\n')}
      <p id="form_error" class="error" role="alert"></p>
      <div class="buttons">${buttons}</div>
    </form>
  </main>
  <script src="${assetUrl(world, 'fields.js')}"></script>
  <script src="${assetUrl(world, script)}"></script>
</body>
</html>`;
  return new Answer(200, page, { 'Content-Type': 'text/html; charset=utf-8' });
}

function fieldMarkup(world: World, field: FormField, value: string): string {
  const { id, type, content = '' } = field;
  const label = escape(field.label);
  // Sections and media carry no `data-field`, so the page's scripts do not collect a value for
  // them.
  if (type === 'section') return `<section><h2>${label}</h2><p>${escape(content)}</p></section>`;
  if (type === 'media') return `<img src="${assetUrl(world, content)}" alt="${label}" />`;
  const mark = field.isRequired ? '<span class="required" aria-hidden="true"> *</span>' : '';
  const error = `<p class="error" id="${id}_error"></p>`;
  // `data-type` decides in `fieldValue` how the value is read back, so a new type may need a case
  // there too.
  const data = `class="field" data-field="${id}" data-type="${type}"`;
  const control = controlMarkup(world, field, value);
  if (type === 'checkbox') {
    return `<div ${data}><label class="choice">${control}<span>${label}${mark}</span></label>${error}</div>`;
  }
  // These types consist of several controls or a canvas, and a label's `for` can name only one
  // control, so a legend names the group.
  return ['radio', 'date', 'time', 'signature'].includes(type)
    ? `<fieldset ${data} aria-describedby="${id}_error"><legend>${label}${mark}</legend>${control}${error}</fieldset>`
    : `<div ${data}><label for="${id}">${label}${mark}</label>${control}${error}</div>`;
}

function controlMarkup(world: World, { id, type, options = [] }: FormField, value: string): string {
  const own = `id="${id}" aria-describedby="${id}_error"`;
  // The suffixes are a contract with `fieldValue`: for a date 1, 2 and 3 are month, day and year;
  // for a time 1, 2 and 4 are hours, minutes and AM or PM.
  const part = (suffix: number, name: string, text = '', length = 2) =>
    `<label>${name}<input id="${id}_${suffix}" inputmode="numeric" maxlength="${length}" value="${escape(text)}" /></label>`;
  switch (type) {
    case 'textarea':
      return `<textarea ${own} rows="3">${escape(value)}</textarea>`;
    case 'select':
      // The blank option comes first, so a select without a matching value shows blank rather than
      // the first real option.
      return `<select ${own}>${optionsMarkup(['', ...options], value)}</select>`;
    case 'checkbox':
      return `<input type="checkbox" ${own} ${value === '1' ? 'checked' : ''} />`;
    case 'radio':
      return options
        .map(
          (option) =>
            `<label class="choice"><input type="radio" name="${id}" value="${escape(option)}" ${option === value ? 'checked' : ''} />${escape(option)}</label>`,
        )
        .join('');
    case 'date': {
      // "2026-12-26" fills Month 12, Day 26 and Year 2026. An empty value leaves month and day
      // undefined, which `part` turns into empty inputs.
      const [year, month, day] = value.split('-');
      return `<div class="parts">${part(1, 'Month', month)}${part(2, 'Day', day)}${part(3, 'Year', year, 4)}</div>`;
    }
    case 'time': {
      const [hours, minutes] = value.split(':');
      // "14:05" shows 2 and PM, "00:30" shows 12 and AM, "12:00" shows 12 and PM, since a
      // remainder of 0 becomes 12. With an empty value the hours stay empty and AM is selected.
      const shown = hours && String(Number(hours) % 12 || 12);
      const half = optionsMarkup(['AM', 'PM'], Number(hours) >= 12 ? 'PM' : 'AM');
      return `<div class="parts">${part(1, 'Hours', shown)}${part(2, 'Minutes', minutes)}<label>AM or PM<select id="${id}_4">${half}</select></label></div>`;
    }
    case 'signature':
      return `<canvas width="600" height="200" role="img" aria-label="Signature pad"></canvas>
        <input type="hidden" id="${id}" value="${escape(value)}" />
        <button type="button" class="erase">Erase signature</button>`;
    case 'file': {
      const kept = world.files.get(value);
      const note = kept ? `<p>Attached: ${escape(kept.fileName)}</p>` : '';
      // Browsers do not let a page preset a file input, so `data-kept` records that a file is
      // attached. The page sends it back, and `storeUploads` then keeps the stored name.
      return `<input type="file" ${own} data-kept="${kept ? '1' : ''}" />${note}`;
    }
    default:
      return `<input ${own} ${type === 'price' ? 'inputmode="decimal"' : ''} value="${escape(value)}" />`;
  }
}

function optionsMarkup(options: string[], chosen: string): string {
  // The options have no `value` attribute, so their text is what the page reads as the value.
  return options
    .map((option) => `<option ${option === chosen ? 'selected' : ''}>${escape(option)}</option>`)
    .join('');
}
