/*
 * Checks which parts buildUploadForm puts into a form, and in what order, for several files, for a
 * document and for a single file. Each row gives the options and the expected pairs of name and
 * value.
 */
import { UploadOptions } from './http-request-options';
import { buildUploadForm } from './upload-form';

const one = new File(['1'], 'one.pdf');
const two = new File(['2'], 'two.pdf');
/**
 * Both fields close the form of every document upload below. The number comes out as the text "1",
 * since a form holds only texts and files.
 */
const rest = { sendDocumentStatus: 1, argsForGql: '{}' };

const uploads: [string, UploadOptions, string[][]][] = [
  [
    'the files of a chat, each with its message',
    {
      payload: [
        { e: one, id: 'm1' },
        { e: two, id: 'm2' },
      ],
      multiple: true,
      field: 'file[]',
      id: 34,
      page: 'chat',
    },
    [
      ['file[]', 'one.pdf'],
      ['user', '34'],
      ['uniqueIds[]', 'm1'],
      ['file[]', 'two.pdf'],
      ['user', '34'],
      ['uniqueIds[]', 'm2'],
    ],
  ],
  [
    'a document from the device',
    {
      payload: { documentFile: { e: one, name: 'one.pdf' }, ...rest },
      field: 'file',
      page: 'docUpload',
      socketId: 'S1',
    },
    [
      ['client', 'S1'],
      ['file[]', 'one.pdf'],
      ['sendDocumentStatus', '1'],
      ['argsForGql', '{}'],
    ],
  ],
  [
    'a list of documents, even of one',
    { payload: { documentFile: [{ e: one }], ...rest }, field: 'file', page: 'docUpload' },
    [
      ['client', ''],
      ['file[]', 'one.pdf'],
      ['sendDocumentStatus', '1'],
      ['argsForGql', '{}'],
    ],
  ],
  [
    'a document from the filing center',
    { payload: { documentFile: 'https://files.test/a', ...rest }, field: 'url', page: 'docUpload' },
    [
      ['client', ''],
      ['url', 'https://files.test/a'],
      ['sendDocumentStatus', '1'],
      ['argsForGql', '{}'],
    ],
  ],
  ['a single file', { payload: [one, two], field: 'myfile', id: 34 }, [['myfile', 'one.pdf']]],
];

describe('buildUploadForm', () => {
  it.each(uploads)('sends %s', (_, options, parts) => {
    // A form is iterated in the order of appending and keeps repeated names, so a part that moves
    // or goes missing fails the row. Files are compared by name.
    const sent = [...buildUploadForm(options)].map(([name, value]) => [
      name,
      value instanceof File ? value.name : value,
    ]);
    expect(sent).toEqual(parts);
  });
});
