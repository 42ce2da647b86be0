/** The part of `GraphqlDocuments` that the server answers as fields of the session's tenant. */
export const TenantDocuments = {
  getRoleBasedStaffs: `
    query getRoleBasedStaffs(
      $sessionToken: String!
      $status: Int
      $type: Int
      $searchText: String
      $selectedBranchId: Int
      $roleId: Int
      $siteIds: String
    ) {
      getSessionTenant(sessionToken: $sessionToken) {
        roleBasedStaffs(
          status: $status
          type: $type
          searchText: $searchText
          selectedBranchId: $selectedBranchId
          roleId: $roleId
          siteIds: $siteIds
        ) { id displayName }
      }
    }
  `,

  getExternalSystems: `
    query getExternalSystems($sessionToken: String!) {
      getSessionTenant(sessionToken: $sessionToken) {
        externalIntegrationSystems { externalSystemId name }
      }
    }
  `,

  getDelegatedStaffRole: `
    query getDelegatedStaffRole($sessionToken: String!, $roleId: Int) {
      getSessionTenant(sessionToken: $sessionToken) {
        delegatedRoles(roleId: $roleId) {
          delegatedRole { id vorabelRoleId displayName }
        }
      }
    }
  `,

  // A function rather than a string, because one selected field depends on the tenant's setting.
  // With `true` each returned system also carries its `admissionId`; with `false` the placeholder
  // leaves a blank line, which GraphQL ignores. The `$admissionId` variable and the argument that
  // uses it stay in both forms, so the caller can send the same set of variables either way. Keep
  // them there when editing: the flag changes what is returned, not what is accepted. Callers must
  // invoke this entry to get the query text, unlike its neighbours, which are plain strings.
  getExternalSystemsByPatient: (multiAdmissions: boolean) => `
    query getExternalSystemsByPatient($sessionToken: String!, $id: Int, $admissionId: String) {
      getSessionTenant(sessionToken: $sessionToken) {
        externalSystems(id: $id, admissionId: $admissionId) {
          externalSystemId
          identifierValue
          filenameExpression
          ${multiAdmissions ? 'admissionId' : ''}
        }
      }
    }
  `,

  getPatientDetails: `
    query getPatientDetails($sessionToken: String!, $patientUsersId: Int) {
      getSessionTenant(sessionToken: $sessionToken) {
        patientUsers(id: $patientUsersId) {
          id
          displayName
          firstName
          lastName
          dateOfBirth
          gender
          avatar
          mobile
          emails { value }
          status
          address
          city
          state
          zip
          comments { comment }
          patientIdentity { IdentityValue guId }
          externalInfo {
            mobile
            patientStatus
            patientEmail
            patientRefStartDate
            patientWorkPhone
            patientHomePhone
            patientAddress
            patientCity
            patientSite
            patientState
            patientZip
          }
          patientCustomFields { fieldName fieldValue }
          siteId
          password
          enableSmsNotifications
          enableEmailNotifications
        }
      }
    }
  `,

  getPatientDocuments: `
    query getPatientDocuments(
      $sessionToken: String!
      $patientId: Int
      $startRow: Int
      $endRow: Int
      $docType: String
      $sorting: [SortingInput]
      $filter: [FilterInput]
    ) {
      getSessionTenant(sessionToken: $sessionToken) {
        patientDocuments(
          patientId: $patientId
          startRow: $startRow
          endRow: $endRow
          docType: $docType
          sorting: $sorting
          filter: $filter
        ) {
          data { id description fileName docCategory docSource modifiedAt docFileUrl }
        }
      }
    }
  `,

  getAddressSearchData: `
    query getAddressSearchData(
      $sessionToken: String!
      $admissionId: String
      $patientId: Int
      $tenantId: Int
      $startRow: Int
      $endRow: Int
      $sorting: [SortingInput]
      $filter: [FilterInput]
    ) {
      getSessionTenant(sessionToken: $sessionToken) {
        patientExternalAddress(
          admissionId: $admissionId
          patientId: $patientId
          tenantId: $tenantId
          startRow: $startRow
          endRow: $endRow
          sorting: $sorting
          filter: $filter
        ) {
          data { id line1 line2 type category city country district state zipCode }
        }
      }
    }
  `,
} as const;
