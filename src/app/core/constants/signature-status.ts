/** What has become of a document that was sent to be signed, as the servers write it. */
export const signatureStatus = {
  signaturePendingStatus: 'PENDING',
  signatureSignedStatus: 'SIGNED',
  signatureArchiveStatus: 'ARCHIVE',
  signatureApprovalStatus: 'SIGN_APPROVAL',
  snapSignApproval: 'SANP_SIGN_APPROVAL',
  signatureDraftStatus: 'DRAFT',
} as const;
