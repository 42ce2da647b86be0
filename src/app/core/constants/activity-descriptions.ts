/**
 * Sentences of the activity log. `setActivityDescription` fills each "{name}" from the caller's
 * record; a few sentences serve callers with different records, so a value that is not given is
 * left out. Tokens of links and invitations open an account, so no sentence repeats them.
 */
export const ActivityDescriptions = {
  // Passwords, and pages that need a session.
  redirectToLoginNoSessionOrOfflineDes:
    'Sent to the login page: nobody is signed in, or the device is offline',
  authGuardSessionApplessDes: 'Link page opened without a link: {applessFlow}',
  forgotPasswordDes: '{userEmail} asked for a new password',
  forgotPasswordExceptionDes: '{userEmail} asked for a new password, which failed',
  setEnrollPasswordDes: '{userName} ({userId}) set a first password',
  resetPasswordDes: '{userName} ({userId}) changed the password',

  // Help and feedback.
  helpCenterDes: '{firstName} {secondName} ({userName}) opened the help center {tutorialLink}',
  feedbackAttachmentDes: '{displayName} chose a file for a feedback message',
  feedbackDescription:
    '{displayName} sent feedback "{subject}": {feedbackDesc}. Reply by {contactMethod} {contactMobile}. {attachmentTxt}',
  representiveConfirm: '{displayName} confirmed {url}{actualFileName}',

  // Messages.
  searchMessageDes: '{displayName} searched messages for "{keyword}"',
  searchUserDes: '{displayName} searched users for "{keyword}"',
  searchUserChatDes: '{displayName} searched users to chat with for "{keyword}"',
  inviteSearchUserDes: '{displayName} searched users to invite for "{keyword}"',
  startChatSessionDes: 'Chat started: {activityContent}, chat room {chatroomId}. {details}',
  startChatSessionFailDes: 'Chat could not be started: {activityContent}. {details}',
  endChatSessionDes: 'Left chat room {chatroomId}',
  resendFailedMessagesDes: 'Unsent messages are sent again',
  messageBroadcastDes: '{displayName} sent a broadcast message: {recipients}',
  maskedMessageDes:
    '{displayName} sent a masked message to {recipientList}, chat room {chatroomId}',
  reRouteChatSessionDes:
    '{fromUser} ({fromUserId}) forwarded chat room {chatroomId} to {forwardUser} ({forwardUserId})',
  reRouteChatSessionFailedDes: 'Chat room {chatroomId} could not be forwarded to {forwardUser}',
  inviteRolesToChatSessionDes:
    '{invitedBy} invited the roles {invited} to chat room {chatroomId}: {message}',
  inviteUsersToChatSessionDes: '{invitedBy} invited to chat room {chatroomId}: {message}',
  inviteToChatSessionFailedDes: 'Invitation to chat room {chatroomId} failed: {message}',
  removeFromChatSessionDes: '{removedBy} removed {removedUser} ({id}) from chat room {chatroomId}',
  removeTagMessageFromMessageDes:
    '{displayName} removed a tag from message {messageId} in chat room {chatroomId}',
  removeTagMessageFromThreadDes: '{displayName} removed a tag from chat room {chatroomId}',
  signMessageDes: '{displayName} signed message {messageId} in chat room {chatroomId}',
  removeSignMessageDes:
    '{displayName} removed the signature from message {messageId} in chat room {chatroomId}',
  updateMessageGroupSubjectDesc: '{displayName} changed the subject to "{subject}"',
  failedUpdateMessageGroupSubjectDesc: '{displayName} could not change the subject to "{subject}"',
  fileUploadDes: 'A file was sent in a chat',
  doubleVerificationDes: 'The question whether a message is urgent was answered',

  // Forms.
  searchFormDes: '{displayName} searched {formType} forms for "{keyWord}"',
  selectFormDes: '{displayName} chose the form {formName} ({formId})',
  selectAssociatedPatientDes:
    '{displayName} chose the patient {recipientName} ({recipientId}) for the form {formName} ({formId})',
  selectRecipientDes:
    '{displayName} chose the recipient {recipientName} ({recipientId}) for the form {formName} ({formId})',
  patientSearchDes: '{displayName} searched patients for "{searchKey}", form {formName} ({id})',
  searchRecipientsDes: '{displayName} searched recipients for "{keyWord}"',
  sendFormDes: '{displayName} sent the form {formName} ({formId}) to {recipientId}',
  sendFormMultipleUsersDes:
    '{displayName} sent the form {formName} ({formId}) to several users: {recipientId}',
  sendApplessFormDes:
    '{displayName} sent the form {formName} ({formId}) as a link to {recipientId}',
  submitFormDes:
    '{displayName} submitted the form {formName} ({formId}) for {recipientName} ({recipientId}), submission {submissionId}',
  formSubmissionDes:
    '{displayName}: {action} of the form {formName} ({formId}), submission {submissionId}',
  formSavedAsDraftDes:
    '{displayName} saved the form {formName} ({formId}) for {recipientName} ({recipientId}) as a draft',
  viewFormReportDes:
    '{viewedUser} viewed the form {formName} ({formId}) filled in by {filledBy} ({id})',
  cancelPendingFormDes:
    '{displayName} canceled the form {formName} ({formId}), sent as {sentId} to {recipientId}',
  cancelPendingFormFailDes:
    '{displayName} could not cancel the form {formName} ({formId}), sent as {sentId} to {recipientId}',
  patientFormAlreadyPendingDes:
    '{displayName} opened the pending forms: {formName} ({formId}) is already pending',
  patientFormAlreadyPendingContinueDes:
    '{displayName} went on although {formName} ({formId}) is already pending',
  formAlreadyPendingDes:
    '{displayName} opened the pending forms: {formName} ({formId}) is already pending for {recipientName}',
  formAlreadyPendingContinueDes:
    '{displayName} went on although {formName} ({formId}) is already pending for {recipientName}',
  patientFormAlreadyDraftDes:
    '{displayName} opened the drafts: there is a draft of {formName} ({formId})',
  patientFormAlreadyDraftContinueDes:
    '{displayName} went on although there is a draft of {formName} ({formId})',

  // Documents and signatures.
  searchDocumentDes:
    '{displayName} searched {documentType} documents for "{keyWord}" {selectedDate}',
  tagSelectDescription: '{displayName} chose the document type {docName}',
  fileChooserDes: '{displayName} chooses a file',
  siteIdNotFound: 'The site has no registration id',
  selectDocumentDes:
    '{displayName} chose the document {documentName} ({documentId}) from {fromName}',
  documentUploadDes:
    '{displayName} uploaded {actualFileName}, status {status}, without signature: {sendDocumentWithoutSignature}, obtain signature: {ObtainSignature}, personal signature: {personalSignature}',
  submitDocumentDes:
    '{displayName} sent {documentName}, status {status}, without signature: {sendDocumentWithoutSignature}, obtain signature: {obtainSignature}, personal signature: {personalSignature}',
  sendDocumentDes:
    '{displayName} sent {actualFileName} to {recipient} ({recipientId}), obtain signature: {obtainSignature}',
  documentSendErrorDes:
    '{displayName} could not send a document: {documentType}{actualFileName} {recipient} {errorMessage}',
  openDocumentDes: '{displayName} opened {displayText}, status {signatureStatus}',
  viewDocumentDes: '{displayName} viewed {documentName}, type {type}, status {signatureStatus}',
  downloadDocDes: '{displayName} downloaded {documentName} ({id})',
  setFieldDes: '{displayName} places fields for {selectedUserName} on {actualFileName}',
  addFieldDes:
    '{displayName} on {actualFileName} ({documentUniqueName}): {activityDescriptionfields}',
  removePaletteDes:
    '{displayName} on {actualFileName} ({documentUniqueName}): {activityDescriptionfields}',
  cancelSignatureProcessDes:
    '{displayName} left the design of {actualFileName} ({documentUniqueName})',
  signatureSaveDes: '{displayName} signed page {pageNo} of {documentName}',
  finishSigningDes: '{displayName} confirmed the signature on {documentName}',
  sentSignedDocDes: '{displayName} submitted the signed document {documentName}',
  signedSignatureReqDes: '{displayName} filed {documentName}, which needs no signature',
  signatureRequestFailureDes: '{displayName} could not submit the document {documentName}',
  signatureCancelDes: '{displayName} ({userId}) canceled {document}, status {status}',
  applessFailedSubmit: 'The document {documentName} had already been submitted',
  applessCanceldDocumentSubmit: 'The document {documentName} had been canceled',
  copiedSignedSignatureToFilingCenterDes:
    'The signed document {documentName} was copied to the filing center',
  copiedSignedSignatureToFilingCenterErrorDes:
    'Document {documentId} of {displayName} could not be copied to the filing center: {reason}',

  // Video calls.
  joiningVideoChatDes: '{displayName} ({userId}) {type}, chat room {roomId}',
  videoAcceptDes: '{userName} ({userId}) accepted the call in chat room {roomId}',
  videoRejectDes: '{displayName} ({userId}) rejected the call in chat room {roomId}',
  endVideoChatDes: '{initiatorName} ({initiator}) ended the call in chat room {roomId}',
  initiatorDisconnectDes: 'The caller ended the call',
  disconnectDes: '{displayName} ({userId}) left the call in chat room {roomId}',
  videoChatEndDes: 'The call of {displayName} ({userId}) in chat room {roomId} ended',
  communicationCreatedDes: 'The video connection of {displayName} ({userId}) is ready',
  communicationErrorDes:
    'The video connection of {displayName} ({userId}) could not be made ready: {error}',
  videoConnectionSuccessDes: '{displayName} ({userId}) is connected to chat room {roomId}',
  videoConnectionFailDes: 'The video connection failed: {reason}',
  remoteMemberJoinDes:
    '{participantName} joined the call of {displayName} ({userId}) in chat room {roomId}',
  remoteMemberListnerDes: '{displayName} ({userId}) sees who joins the call',
  remoteMemberListnerFailedDes: '{displayName} ({userId}) cannot see who joins the call: {error}',
  remoteCameraListnerDes: '{displayName} ({userId}) receives the pictures of the others',
  remoteCameraListnerFailedDes:
    '{displayName} ({userId}) cannot receive the pictures of the others: {error}',
  remoteMicroPhoneListnerDes: '{displayName} ({userId}) receives the voices of the others',
  remoteMicroPhoneFailedDes:
    '{displayName} ({userId}) cannot receive the voices of the others: {reason}',
  toggleMuteDes: 'Microphone of {displayName} ({userId}): {comment}, chat room {roomId}',
  toggleVideoMuteDes: 'Camera of {displayName} ({userId}): {comment}, chat room {roomID}',

  // Patients, users and enrolment.
  selectPatientDes: '{displayName} chose the patient {patientName} ({id})',
  patientSearchDesUserCenter: '{displayName} searched patients for "{keyWord}"',
  patientAddressUpdateDesc: '{userName}: {action} of an address of {patientName}',
  patientAddressDeleteDesc: '{userName}: {action} the {category} address of {patientName}',
  alternateContactsDeleteDes: 'Alternate contact {email}: {action}',
  alternateContactstatusChangeDes: 'Status of the alternate contact {email}: {action}',
  searchTagDes: '{displayName} searched tags for "{keyWord}"',
  userTagSelectDes: '{displayName} chose the tags {tags}',
  addExistingUserDes: 'The user to add exists already',
  addUserSuccessDes: 'Added: {user} {email}',
  addUserFailureDes: 'Could not be added: {user} {email}',
  addUserFromInviteSuccessDes: '{userEmail} was added from the invitation page',
  addUserFromInviteFailedDes: '{userEmail} could not be added from the invitation page',
  updatePatientDes: 'The patient {email} was changed',
  failureUpdatePatientDes: 'The patient {email} could not be changed',
  deleteUserDes: '{displayName} deleted a user to invite them again',
  deleteUserFailureDes: '{displayName} could not delete a user to invite them again',
  userReactivationDes: 'The user {userEmail} is active again',
  userRegistrationDes: 'The user {userEmail} was registered',
  userRegistrationFailureDes: 'A user could not be registered: {errorMessage}. {details}',
  virtualPatientRegDes:
    '{displayName} added the patient {firstName} {lastName}, born {dob} ({patientId})',
  createReferralTokenDes: 'An enrollment link was made for {displayName} ({userId})',
  createReferralTokenFailedDes:
    'No enrollment link could be made for {displayName} ({userId}): {message}',
  userRegistrationByInviteDes: '{displayName} enrolled the {userType} {email} ({enrollUserId})',
  referUserDes: '{displayName} invited {email}',
  failureReferDes: '{displayName} could not invite {email}: {statusMessage}',
  updateUserProfileDescription: '{displayName} changed the profile',
  updateUserProfileFailedDes: '{displayName} could not change the profile',
  updateProfilePhotoDes: '{userName} changed the profile picture',
  updateProfilePhotoFailedDes:
    '{userName} could not change the profile picture: file type {fileExtension}',
  deleteProfilePhotoDescription: '{displayName} removed the profile picture',

  // Pages opened by a link, without an account.
  linkBrokenDes: 'The link is incomplete: {applessFlow}',
  applessPageDesc: 'A link was opened: {flow}',
  applessPageDescId: 'A link was opened: {flow}, notification {notificationId}',
  applessNavigationInitiated: 'The link leads on to {appLessWorkFlow}',
  applessInvalidSourceIdDes: 'The link asks for an unknown kind of file: {sourceId}',
  applessTokenAutoVerifiedDes: 'Link of {username} opened without a check: {flow}',
  applessTokenVerifiedDes: 'Link of {username} opened, checked earlier: {flow}',
  applesstokenSendCodeDes: 'A code was sent to {username} by {sendThrough}: {flow}, {sendMedium}',
  applesstokenSendCodeFailDes:
    'No code could be sent to {username} by {sendThrough}: {flow}, {sendMedium}',
  applessValidCodeDes: 'The check was passed: {flow}',
  applessInvalidCodeDes: 'The check was not passed: {flow}',
  downloadFetchDes: 'Download from {endpoint}: {params}',
  downloadFetchFailDes: 'Download from {endpoint} failed: {params}. {error}',
  downloadFetchFailBeforeParseDes: 'Download from {endpoint} could not be read: {params}',

  // Deliveries and education.
  viewPendingDeliveryDes: 'Pending deliveries opened',
  viewCompletedDeliveryDes: 'Completed deliveries opened',
  searchDeliveryDes: 'Deliveries searched for "{searchText}"',
  viewDeliveryDetailsDes: 'Delivery {ticketNumber} ({uId}) opened',
  signDeliveryDes: 'Signing page of a delivery opened: {signatureURL}',
  courierTrackingDes: 'Tracking page of a delivery opened: {courierTrackingURL}',
  searchEducationMaterialDes: '{displayName} searched education material for "{keyWord}"',
  viewEducationMaterialDes: '{displayName} viewed {materialName} from {fromName}',

  // The partner system's window.
  harbrookDesc: 'The window of the partner session could not be closed',
} as const;
