/** Everything that differs between one installation's servers and another's. */
export interface ServerSettings {
  /** Text of the reports about a problem; "Production" sends them to the real support address. */
  name: string;
  /** Short name that activity records and push requests carry. */
  alias: string;
  /** Origins: scheme and host, without a path or a closing "/". */
  apiServer: string;
  /** First segment of the chat application's path on the API server. */
  apiPath: string;
  graphQlServer: string;
  graphQlMiddleware: string;
  coreServer: string;
  visitServer: string;
  formsServer: string;
  assetServer: string;
  documentServer: string;
  socketServer: string;
  pushServer: string;
  webhookServer: string;
  appUrl: string;
  /** Hours from UTC of the clock by which the API server reads sign-in times. */
  timezone?: number;
  enableServiceWorker?: boolean;
  defaultCountryFlag?: string;
  appointmentBookingCountryISO?: string;
  appointmentBookingCountryCode?: string;
  /** Where feedback goes when a clinic names nobody: the first in "Production", else the second. */
  supportMail?: string;
  supportMailTest?: string;
  /** The picture at the head of feedback mails without a clinic's branding. */
  mailBannerUrl?: string;
  /** Sign-in through the identity widget; needs the three values below it. */
  oktaFlow?: boolean;
  oktaBaseUrl?: string;
  oktaAuthServerId?: string;
  oktaClientId?: string;
  /** Keys and accounts. A feature without its key stays quiet. */
  mapAPIKey?: string;
  googleCaptchaSiteKey?: string;
  elevioKey?: string;
  regId?: string;
  /** Whose visits `regId` books, for the visitor to read. */
  bookingClinic?: string;
  /** Addresses of scripts that outside services hand out; without one, its service is left out. */
  mapScriptUrl?: string;
  captchaScriptUrl?: string;
  helpWidgetScriptUrl?: string;
  videoScriptUrl?: string;
  /** Full address of the service that finds a position's street; without it none is recorded. */
  geocoderUrl?: string;
}

/** The addresses and switches that the app reads, composed in one place for every installation. */
export function environmentRecord(settings: ServerSettings, production: boolean) {
  const { apiServer, graphQlServer, graphQlMiddleware, visitServer, assetServer } = settings;
  const apiBasePath = `${apiServer}/${settings.apiPath}/vorabel`;
  const oktaBaseUrl = settings.oktaBaseUrl ?? '';
  return {
    production,
    name: settings.name,
    alias: settings.alias,
    timezone: settings.timezone ?? -4,
    enableServiceWorker: settings.enableServiceWorker ?? true,
    appUrl: settings.appUrl,

    apiServer,
    apiBasePath,
    apiBase: `${apiBasePath}/v4`,
    /** Failed calls are told apart by this prefix, so it must begin no other server's address. */
    javaApiBase: settings.coreServer,
    visitScheduleRootApi: visitServer,
    visitScheduleApi: `${visitServer}/api/v1`,
    visitScheduleAttachmentUrl: visitServer,
    machFormUrl: `${settings.formsServer}/`,
    socketUrl: `${settings.socketServer}/`,
    pushServerAPIUrl: `${settings.pushServer}/`,
    webhookMiddleware: `${settings.webhookServer}/hook/web/`,
    cmisApiBaseUrl: `${settings.documentServer}/api/cmis/`,
    DOCUMENT_DOWNLOAD_URL: settings.documentServer,
    assetUrl: `${assetServer}/c/`,
    appointmentBookingDocument: `${assetServer}/a/918/documents/agreement.pdf`,

    graphQlServer,
    graphQlMiddleware,
    apiGraphQl: `${graphQlServer}/graphql`,
    ostrevaGraphql: `${graphQlServer}/ostreva/graphql`,
    multisiteGraphql: `${graphQlServer}/multisite/graphql`,
    middlewareGraphQl: `${graphQlMiddleware}/graphql`,
    middlewareSyncGraphQl: `${graphQlMiddleware}/sync/graphql`,

    defaultCountryFlag: settings.defaultCountryFlag ?? 'us',
    appointmentBookingCountryISO: settings.appointmentBookingCountryISO ?? 'au',
    appointmentBookingCountryCode: settings.appointmentBookingCountryCode ?? '+61',

    supportMail: settings.supportMail ?? '',
    supportMailTest: settings.supportMailTest ?? '',
    mailBannerUrl: settings.mailBannerUrl ?? '',

    oktaFlow: settings.oktaFlow ?? false,
    oktaBaseUrl,
    oktaIssuer: oktaBaseUrl && `${oktaBaseUrl}oauth2/${settings.oktaAuthServerId ?? 'default'}`,
    oktaClientId: settings.oktaClientId ?? '',
    oktaRedirectUri: '/login/callback',

    mapAPIKey: settings.mapAPIKey ?? '',
    googleCaptchaSiteKey: settings.googleCaptchaSiteKey ?? '',
    elevioKey: settings.elevioKey ?? '',
    regId: settings.regId ?? '',
    bookingClinic: settings.bookingClinic,
    mapScriptUrl: settings.mapScriptUrl ?? '',
    captchaScriptUrl: settings.captchaScriptUrl ?? '',
    helpWidgetScriptUrl: settings.helpWidgetScriptUrl ?? '',
    videoScriptUrl: settings.videoScriptUrl ?? '',
    geocoderUrl: settings.geocoderUrl ?? '',
  };
}

export type Environment = Readonly<ReturnType<typeof environmentRecord>>;
