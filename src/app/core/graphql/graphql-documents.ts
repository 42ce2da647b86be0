/*
 * Holds the query texts in one constant table: plain strings where the question is fixed,
 * functions of boolean flags where a form gains or loses fields or variables. Shared field lists
 * are spliced in through template strings, and the entries of TenantDocuments are spread into the
 * same table. The longer variants are built by function declarations below the table; these are
 * hoisted, so siteFolders can already run while the table is being built. A variable that depends
 * on a flag must come and go in the header and in the arguments together, because GraphQL refuses
 * one that is declared but unused or used but undeclared.
 */
import { admissionOf, documentContent, documentRow, documentType } from './graphql-selections';
import { TenantDocuments } from './graphql-tenant-documents';

/**
 * What the app asks for over GraphQL, as the plain texts that travel. A function stands where a
 * setting of the tenant changes the question.
 */
export const GraphqlDocuments = {
  // Documents to sign and their people.
  getSignatureRequestUnreadCount: `
    query getSignatureRequestUnreadCount($sessionId: String!) {
      getSignatureRequestUnreadCount(sessionId: $sessionId) { unreadCount }
    }
  `,

  mySignatureRequestCount: `
    query mySignatureRequestCount($sessionId: String!, $startDate: String, $endDate: String) {
      mySignatureRequestCount(sessionId: $sessionId, startDate: $startDate, endDate: $endDate) {
        totalPendingCount
        totalSignedCount
        totalArchiveCount
      }
    }
  `,

  // The flag changes only the selected fields: with true each row also asks for admissionId and
  // admissionName, while the variables stay the same. Only sessionId is required, so a caller can
  // leave out any other filter. tenantId and crossTenantId are Int, and GraphQL does not turn text
  // into an Int variable, so an id that came as '5' has to be sent as 5.
  mySignatureRequest: (multiAdmissions: boolean) => `
    query mySignatureRequest(
      $sessionId: String!
      $signatureRequestFilterInput: SignatureRequestFilterInput
      $paginationInput: PaginationInput
      $site_id: String
      $crossTenantId: Int
      $tenantId: Int
      $startDate: String
      $endDate: String
    ) {
      mySignatureRequest(
        sessionId: $sessionId
        signatureRequestFilterInput: $signatureRequestFilterInput
        paginationInput: $paginationInput
        site_id: $site_id
        crossTenantId: $crossTenantId
        tenantId: $tenantId
        startDate: $startDate
        endDate: $endDate
      ) {
        signatureRequest { ${documentRow} ${admissionOf(multiAdmissions)} }
      }
    }
  `,

  // The operation has a name of its own but asks the same root field as the list, so the answer
  // again lies under mySignatureRequest.signatureRequest with the same row fields. It takes
  // documentId in place of paging and dates. Code that reads the answer can therefore serve both,
  // but must not look for a key named after this operation.
  mySignatureRequestById: (multiAdmissions: boolean) => `
    query mySignatureRequestById(
      $sessionId: String!
      $tenantId: Int
      $crossTenantId: Int
      $signatureRequestFilterInput: SignatureRequestFilterInput
      $site_id: String
      $documentId: Int
    ) {
      mySignatureRequest(
        sessionId: $sessionId
        tenantId: $tenantId
        crossTenantId: $crossTenantId
        signatureRequestFilterInput: $signatureRequestFilterInput
        site_id: $site_id
        documentId: $documentId
      ) {
        signatureRequest { ${documentRow} ${admissionOf(multiAdmissions)} }
      }
    }
  `,

  // Both documentRow and documentContent select the field document. GraphQL merges the two
  // selections, so the answer has one document object with the row's members and the
  // signaturePalette together. That works because neither selection gives the field arguments;
  // adding some to only one of them would make the two conflict. Unlike the lists, the fields lie
  // directly under signatureRequest, without a wrapper.
  signatureRequest: (multiAdmissions: boolean) => `
    query signatureRequest($sessionId: String!, $id: Int, $crossTenantId: Int) {
      signatureRequest(sessionId: $sessionId, id: $id, crossTenantId: $crossTenantId) {
        cancelledOn
        ${documentRow}
        ${documentContent}
        ${admissionOf(multiAdmissions)}
      }
    }
  `,

  signatureRequestTypesDisplay: `
    query signatureRequestTypesDisplay($sessionId: String!, $device: String) {
      signatureRequestTypesDisplay(sessionId: $sessionId, device: $device) { ${documentType} }
    }
  `,

  getSignatureRequestTextDisplaySearch: searchRecipients,

  signatureRequestTextsDisplay: `
    query signatureRequestTextsDisplay(
      $sessionId: String!
      $roles: String
      $siteId: String
      $admissionId: String
    ) {
      signatureRequestTextsDisplay(
        sessionId: $sessionId
        roles: $roles
        siteId: $siteId
        admissionId: $admissionId
      ) {
        userId
        displayName
        userName
        role
        dateOfBirth
        siteId
        sitename
      }
    }
  `,

  // Files and folders that documents are taken from and filed into.
  folderFilingCenterContent: `
    query folderFilingCenterContent(
      $sessionId: String!
      $type: String
      $folder: String
      $searchKey: String
    ) {
      getTenantFilingCenterContent(
        sessionId: $sessionId
        type: $type
        folder: $folder
        searchKey: $searchKey
      ) { name folder size type addedOn }
    }
  `,

  getSiteTenantFilingCenterContent: `
    query getSiteTenantFilingCenterContent(
      $sessionId: String!
      $type: String
      $folder: String
      $guid: String
      $searchKey: String
      $fromCrud: Boolean
    ) {
      getSiteTenantFilingCenterContent(
        sessionId: $sessionId
        type: $type
        folder: $folder
        guid: $guid
        searchKey: $searchKey
        fromCrud: $fromCrud
      ) { name folder size type addedOn }
    }
  `,

  documents: `
    query documents(
      $sessionId: String!
      $limit: Int
      $page: Int
      $searchText: String
      $siteIds: String
      $tagId: String
    ) {
      documents(
        sessionId: $sessionId
        limit: $limit
        page: $page
        searchText: $searchText
        siteIds: $siteIds
        tagId: $tagId
      ) {
        data { id documentName fileSize fileType createdOn }
      }
    }
  `,

  // The flag is tested twice, once for the declaration and once for the argument, and both tests
  // have to agree. With false neither is written and only a blank line stays behind, which GraphQL
  // ignores. The caller should then leave admissionId out of the variables as well: for site 7
  // only siteId and configs travel.
  getSiteDetails: (multiAdmissions: boolean) => `
    query getSiteDetails(
      $siteId: Int!
      ${multiAdmissions ? '$admissionId: String' : ''}
      $configs: [String]
    ) {
      getSiteDetails(
        siteId: $siteId
        ${multiAdmissions ? 'admissionId: $admissionId' : ''}
        configs: $configs
      ) { id name registrationId }
    }
  `,

  getSiteFCMappings: siteFolders(false),

  getSiteFCMappingsPatient: siteFolders(true),

  // Staff, roles, systems and patients of the tenant.
  ...TenantDocuments,

  siteListByUserId: `
    query siteListByUserId($userId: Int, $crossTenantId: Int) {
      siteListByUserId(userId: $userId, crossTenantId: $crossTenantId) {
        data { id name }
      }
    }
  `,

  getPatientExternalInfo: `
    query getPatientExternalInfo(
      $sessionId: String!
      $crossTenantId: Int
      $startRow: Int
      $endRow: Int
      $sorting: [SortingInput]
      $rowGroups: [String]
      $filter: [FilterInput]
      $groupKeys: [String]
      $widgetField: [String]
      $accessSecurityType: String
      $accessSecurityIdentifierType: String
      $accessSecurityEsiValue: String
    ) {
      patientExternalInfo(
        sessionId: $sessionId
        crossTenantId: $crossTenantId
        startRow: $startRow
        endRow: $endRow
        sorting: $sorting
        rowGroups: $rowGroups
        filter: $filter
        groupKeys: $groupKeys
        widgetField: $widgetField
        accessSecurityType: $accessSecurityType
        accessSecurityIdentifierType: $accessSecurityIdentifierType
        accessSecurityEsiValue: $accessSecurityEsiValue
      ) {
        data {
          id
          patientFirstName
          patientLastName
          patientMRN
          patientEmail
          patientPatStat
          patientGender
          patientDob
        }
      }
    }
  `,

  // Messages and the session.
  getDeleteUndoHistoryByMessageId: `
    query getDeleteUndoHistoryByMessageId($messageId: Int) {
      getDeleteUndoHistoryByMessageId(messageId: $messageId) {
        deleteUndoHistory { actionType actionTime actionMessage }
      }
    }
  `,

  expireToken: `
    query expireToken($token: String!) {
      expireToken(token: $token) { status }
    }
  `,
} as const;

/**
 * Possible recipients. Whether somebody can be reached matters only where a link may be sent,
 * the patient's other contacts only where a recipient is chosen.
 */
function searchRecipients(
  withContactFields: boolean,
  forRecipients: boolean,
  includeAllContacts: boolean,
): string {
  // Spliced in twice below, for the person found and for each alternate contact, so both carry the
  // same contact fields. With withContactFields false and forRecipients true the alternate
  // contacts are still asked for, only without these five fields.
  const contactFields = withContactFields
    ? 'mobile countryCode countryIsoCode userEMverification isContactable'
    : '';
  // The three flags work independently of each other, which gives eight possible texts.
  // includeAllContacts only makes room for the variable; its value is still the caller's to send.
  // The operation is named getSignatureRequestTextDisplaySearch but the root field
  // signatureRequestTextsDisplaySearch, and it is the second name that the answer is found under.
  return `
    query getSignatureRequestTextDisplaySearch(
      $sessionId: String!
      $roles: String
      $search: String
      $site_id: String
      $admissionId: String
      $filterByPatientId: Int
      ${includeAllContacts ? '$includeAllContacts: Boolean' : ''}
    ) {
      signatureRequestTextsDisplaySearch(
        sessionId: $sessionId
        roles: $roles
        search: $search
        site_id: $site_id
        admissionId: $admissionId
        filterByPatientId: $filterByPatientId
        ${includeAllContacts ? 'includeAllContacts: $includeAllContacts' : ''}
      ) {
        userId
        displayName
        firstName
        lastName
        userName
        role
        dateOfBirth
        gender
        cmisId
        siteId
        site_id
        sitename
        isVirtual
        passwordStatus
        patientIdentity { IdentityValue }
        careGiver { userId displayName firstName lastName userName dob gender mobile }
        ${contactFields}
        ${
          forRecipients
            ? `alternateContacts {
          id
          cmisid
          username
          displayName
          relation
          roleId
          tenantRoleId
          password
          tag_type_id
          patientDisplayName
          patientDob
          patientMrn
          ${contactFields}
        }`
            : ''
        }
      }
    }
  `;
}

/** The folder that a site files documents of a type in, for everybody or for one patient. */
function siteFolders(ofPatient: boolean): string {
  // Only the operation's name and the patient variable differ between the two forms; both ask
  // siteFcMappings and select the same fields, so their answers are read alike. With true the text
  // is named getSiteFCMappingsPatient and holds both '$patient: Int' and 'patient: $patient'; with
  // false it holds neither. The table calls this once for each form while it is built, so its
  // entries are finished strings and not functions.
  return `
    query ${ofPatient ? 'getSiteFCMappingsPatient' : 'getSiteFCMappings'}(
      $docRefType: Int
      $docRefTypeId: Int
      $siteRegistrationId: String
      ${ofPatient ? '$patient: Int' : ''}
    ) {
      siteFcMappings(
        docRefType: $docRefType
        docRefTypeId: $docRefTypeId
        siteRegistrationId: $siteRegistrationId
        ${ofPatient ? 'patient: $patient' : ''}
      ) {
        folder
        folderPath
        siteRegistrationId
        filingCenterSiteConfig { fromFilingCenter }
      }
    }
  `;
}
