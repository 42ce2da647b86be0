import { SignatureConstants } from '../../core/constants/signature-constants';

const tags = SignatureConstants.docTypeTags;

/** Markers that clinics put into the names of their types, each with what is taken out for it. */
const markers: readonly (readonly [marker: string, removed?: string])[] = [
  [tags.preSignedSnapSend],
  [tags.estimateCreateSend],
  [tags.estimateCreateSaveSign],
  [tags.estimatePresignedSnapSend],
  [tags.presignSnapSend],
  [tags.presignedSnapSend],
  [tags.createSend],
  [tags.createSaveSign],
  [tags.pre_signed_SnapSend, tags.snapSend],
  [tags.pre_SignedSnapSend, tags.snapSend],
  [tags.pre_signed],
  [tags.pre_Signed],
  [tags.presigned],
];

/** The name without its first type marker and without file extensions. */
export function checkDisplayText(name: string, extensions: readonly string[]): string {
  const [marker = '', removed = marker] = markers.find(([text]) => name.includes(text)) ?? [];
  // The longest first, or ".docx" would leave its "x".
  return [...extensions]
    .sort((a, b) => b.length - a.length)
    .reduce((rest, extension) => rest.replaceAll(`.${extension}`, ''), name.replace(removed, ''));
}
