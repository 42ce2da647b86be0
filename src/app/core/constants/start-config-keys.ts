/** The part of `ConfigKeys` that the first load needs. */
export const StartConfigKeys = {
  enableDeliveryCenter: 'enable_delivery_center',
  enableDocCenter: 'enable_doc_center',
  enableEduCenter: 'enable_edu_center',
  enableFormCenter: 'enable_form_center',
  enableMsgCenter: 'enable_msg_center',
  enableMultiAdmissions: 'enable_multi_admissions',
  enableMultiSite: 'enable_multisite',
  enableScheduleCenter: 'enable_schedule_center',
  enableSupportWidgetBranding: 'enable_support_widget_branding',
  newPatientWelcomeMessage: 'new_patient_welcome_message',
  sessionTimeout: 'session_timeout',
  sessionTimeoutWarning: 'session_timeout_warning',
  token: 'token',
} as const;
