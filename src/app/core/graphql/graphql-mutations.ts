/**
 * The changes that the app sends over GraphQL, as the plain texts that travel: no parser is ever
 * loaded. Names of variables, fields and types are the server's. A function stands where the text
 * depends on the user.
 */
export const GraphqlMutations = {
  resendSignatureDocument: `
    mutation resendSignatureDocument($sessionId: String!, $id: Int) {
      resendSignatureDocument(sessionId: $sessionId, params: { id: $id }) {
        id
        createdOn
      }
    }
  `,

  cancelSignatureDocumentTenant: `
    mutation cancelSignatureDocument(
      $sessionId: String!
      $id: Int
      $action: String
      $cancellationReason: String
    ) {
      cancelSignatureDocument(
        sessionId: $sessionId
        params: { id: $id, level: 1, action: $action, cancellationReason: $cancellationReason }
      ) {
        id
        cancelledUsers
        cancelledOn
      }
    }
  `,

  archiveSignatureDocumentTenant: `
    mutation archiveSignatureDocument(
      $sessionId: String!
      $id: Int
      $action: String
      $crossTenantId: Int!
    ) {
      archiveSignatureDocument(
        sessionId: $sessionId
        crossTenantId: $crossTenantId
        params: { id: $id, level: 1, action: $action }
      ) {
        id
        archivedUsers
        accountLevelArchived
        archivedOn
      }
    }
  `,

  completeDocumentSignatureRequest: `
    mutation completeDocumentSignatureRequest(
      $sessionId: String!
      $documentId: Int!
      $signaturePalette: [SignaturePaletteInput]
      $isFileFromGallery: Boolean
    ) {
      completeDocumentSignatureRequest(
        sessionId: $sessionId
        params: {
          document: { documentId: $documentId, signaturePalette: $signaturePalette }
          isFileFromGallery: $isFileFromGallery
        }
      ) {
        id
        createdOn
        owner
        ownerId
        isRead
        archivedUsers
        accountLevelArchived
        associateSignatureProcess
        notifyOnSubmitSignatureRoles
        notifyOnSubmitSignatureUsers
        document { displayText pageCount associatePatient associateUser }
        signatureByUsers { userId displayName }
        associateSignatureByUsers { userId displayName }
        displayText { text document }
        type { id name obtainSignature allowRecipientRoles allowPendingApproveSignature }
        signatureStatus
      }
    }
  `,

  copyToFilingCenterAfterSignature: copyToFilingCenter(false),

  copyToFilingCenterAfterSignatureMultisite: copyToFilingCenter(true),

  signDocument: `
    mutation signDocument(
      $sessionId: String!
      $snapAndSaveApprove: Boolean
      $contentID: Int
      $pageCount: Int
      $associateSignatureProcess: Boolean
      $checkboxImageBehavior: Int
      $completeSignatureProcess: Boolean
      $approveSignatureProcess: Boolean
      $documentOwner: Int
      $documentName: String!
      $signatureData: [signatureDataInput]
      $documentpageSize: String!
      $signatureCrossTenant: Int
    ) {
      signDocument(
        sessionId: $sessionId
        params: {
          snapAndSaveApprove: $snapAndSaveApprove
          contentID: $contentID
          pageCount: $pageCount
          associateSignatureProcess: $associateSignatureProcess
          checkboxImageBehavior: $checkboxImageBehavior
          completeSignatureProcess: $completeSignatureProcess
          approveSignatureProcess: $approveSignatureProcess
          documentOwner: $documentOwner
          documentName: $documentName
          signatureData: $signatureData
          documentpageSize: $documentpageSize
          signatureCrossTenant: $signatureCrossTenant
        }
      ) {
        id
        associatedP
        associatedU
        createdOn
        signedOn
        owner
        ownerId
        archivedUsers
        accountLevelArchived
        associateSignatureProcess
        signatureByUsers { userId displayName firstName lastName }
        associateSignatureByUsers { userId displayName }
        isRead
        notifyOnSubmitSignatureRoles
        notifyOnSubmitSignatureUsers
        document {
          displayText
          pageCount
          associatePatient
          associatePatientFirstName
          associatePatientLastName
        }
        displayText { text document }
        type {
          id
          name
          obtainSignature
          allowRecipientRoles
          fileSavingFormatText
          allowPendingApproveSignature
          enableApplessWorkflow
          applessDevices
        }
        signatureStatus
        downloadUrl
        exchangeData
      }
    }
  `,

  createVideoRoom: `
    mutation CreateVidyoRoom(
      $sessionToken: String!
      $chatroomId: Int
      $params: videoRoomDetails
    ) {
      createVidyoRoom(sessionToken: $sessionToken, chatroomId: $chatroomId, params: $params) {
        host
        roomKey
        roomName
        roomPin
        roomEntity
      }
    }
  `,

  sendAppLessVideoRoom: `
    mutation SendApplessData(
      $sessionToken: String!
      $chatroomId: Int
      $params: ApplessVideoInput
    ) {
      sendApplessData(sessionToken: $sessionToken, chatroomId: $chatroomId, params: $params) {
        userid
        username
        chatroomId
        videoId
      }
    }
  `,

  deleteVideoRoom: `
    mutation DeleteVidyoRoom($sessionToken: String!, $chatroomId: Int) {
      deleteVidyoRoom(sessionToken: $sessionToken, chatroomId: $chatroomId) {
        status
        message
      }
    }
  `,

  updateUser,

  createDocumentActivity: `
    mutation createDocumentActivity(
      $sessionId: String!
      $activityName: DocumentActivityName!
      $documentId: ID!
      $sender: ID!
      $recipient: ID!
      $senderName: String!
      $recipientName: String!
      $recipientEmail: String
      $recipientPhoneNumber: String
      $recipientCountryCode: String
      $sentDocumentVia: SentDocumentMethod
      $accessCodeSentMedium: AccessCodeSentMedium
    ) {
      createDocumentActivity(
        sessionId: $sessionId
        params: {
          activityName: $activityName
          documentId: $documentId
          sender: $sender
          recipient: $recipient
          senderName: $senderName
          recipientName: $recipientName
          recipientEmail: $recipientEmail
          recipientPhoneNumber: $recipientPhoneNumber
          recipientCountryCode: $recipientCountryCode
          sentDocumentVia: $sentDocumentVia
          accessCodeSentMedium: $accessCodeSentMedium
        }
      ) {
        id
      }
    }
  `,
} as const;

/**
 * Being a function declaration it is hoisted, so the table above can call it while the module
 * loads; a const arrow function in this place would throw there. The table keeps the two results
 * as finished strings under different keys. Both texts name the operation
 * copyToFilingCenterAfterSignature, so an operation name sent along with them does not tell the
 * two forms apart.
 */
function copyToFilingCenter(multisite: boolean): string {
  // The variables keep the app's names and are mapped here to the server's members:
  // fileUrlDownload becomes fileName, fileTargetNameUpdated becomes targetFileName, and type and
  // folderNameCopyFilingCenter move into folder. All variables are required, so one that is
  // missing or null makes the server refuse the whole mutation. The multisite form adds two more
  // of that kind; enableMultisite is a String there, so a boolean has to be turned into text
  // first. The commas in the added parts are optional in GraphQL and mix freely with the line
  // breaks around them.
  return `
    mutation copyToFilingCenterAfterSignature(
      $sessionId: String!
      $fileUrlDownload: String!
      $fileTargetNameUpdated: String!
      $ownerIdCopyFilingCenter: Int!
      $exchangeData: String!
      $type: String!
      $folderNameCopyFilingCenter: String!
      ${multisite ? '$enableMultisite: String!, $siteId: Int!' : ''}
    ) {
      copyToFilingCenterAfterSignature(
        sessionId: $sessionId
        params: {
          fileName: $fileUrlDownload
          targetFileName: $fileTargetNameUpdated
          ownerId: $ownerIdCopyFilingCenter
          exchangeData: $exchangeData
          folder: { type: $type, folderName: $folderNameCopyFilingCenter }
          ${multisite ? 'enableMultisite: $enableMultisite, siteId: $siteId' : ''}
        }
      ) {
        folder
        name
      }
    }
  `;
}

/**
 * Patients cannot change their name or their absence, so their form does not speak of them. The ZIP
 * code is in it only where one is sent: a server that can't store it would refuse all the rest too.
 */
function updateUser(isPatient: boolean, hasZip: boolean): string {
  // Two independent flags give four texts, and each flag is tested in the header and again in
  // params, so a new optional member has to be added in both places. For a patient without a ZIP
  // code both lists end with useSavedSign; for another user with one, zip, displayName, firstName,
  // lastName and outOfOfficeInfo follow. Only sessionToken and id are required. By the rules of
  // GraphQL a member whose variable is not sent counts as absent and not as null, so a caller can
  // update a few members by leaving the others out of the variables.
  return `
    mutation updateUser(
      $sessionToken: String!
      $id: Int!
      $mobile: String
      $countryCode: String
      $countryIsoCode: String
      $languages: String
      $enableAutoHideWebNotifications: Int
      $enableSmsNotifications: Int
      $enableEmailNotifications: Int
      $profileUpdate: Boolean
      $name: String
      $notificationSoundName: String
      $isCaregiver: Boolean
      $defaultSitesFilter: String
      $encodedUserSignature: String
      $useSavedSign: Boolean
      ${hasZip ? '$zip: String' : ''}
      ${
        isPatient
          ? ''
          : `$displayName: String
      $firstName: String
      $lastName: String
      $outOfOfficeInfo: outOfOfficeInfo`
      }
    ) {
      updateUser(
        sessionToken: $sessionToken
        id: $id
        params: {
          mobile: $mobile
          countryCode: $countryCode
          countryIsoCode: $countryIsoCode
          languages: $languages
          enableAutoHideWebNotifications: $enableAutoHideWebNotifications
          enableSmsNotifications: $enableSmsNotifications
          enableEmailNotifications: $enableEmailNotifications
          profileUpdate: $profileUpdate
          name: $name
          notificationSoundName: $notificationSoundName
          isCaregiver: $isCaregiver
          defaultSitesFilter: $defaultSitesFilter
          encodedUserSignature: $encodedUserSignature
          useSavedSign: $useSavedSign
          ${hasZip ? 'zip: $zip' : ''}
          ${
            isPatient
              ? ''
              : `displayName: $displayName
          firstName: $firstName
          lastName: $lastName
          outOfOfficeInfo: $outOfOfficeInfo`
          }
        }
      ) {
        id
        updateStatus
        savedUserSignature
        __typename
      }
    }
  `;
}
