/** Everything that differs between one installation's servers and another's. */
export interface ServerSettings {
  /** Text of the reports about a problem; "Production" sends them to the real support address. */
  name: string;
  /** Short name that activity records and push requests carry. */
  alias: string;
  /** Origins: scheme and host, without a path. */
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
  /** The clinic's country, with which phone numbers begin: its ISO code, such as "us". */
  defaultCountryFlag?: string;
  /** Where the visitors of the booking are from, if not there: "au" and "+61". */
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
  /** Keys and accounts. `scripts/settings.mjs` knows what fails without which. */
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
  /** Further origins from which these services load their parts, for the security policy. */
  serviceOrigins?: readonly string[];
}

/** Who copies an address from the browser copies its closing "/", and the paths here begin with one. */
const origin = (address: string) => address.replace(/\/+$/, '');

/** The addresses and switches that the app reads, composed in one place for every installation. */
export function environmentRecord(settings: ServerSettings, production: boolean) {
  const apiServer = origin(settings.apiServer);
  const assetServer = origin(settings.assetServer);
  const documentServer = origin(settings.documentServer);
  const graphQlMiddleware = origin(settings.graphQlMiddleware);
  const graphQlServer = origin(settings.graphQlServer);
  const visitServer = origin(settings.visitServer);
  const apiBasePath = `${apiServer}/${settings.apiPath}/vorabel`;
  const oktaBaseUrl = settings.oktaBaseUrl && `${origin(settings.oktaBaseUrl)}/`;
  return {
    production,
    name: settings.name,
    alias: settings.alias,
    timezone: settings.timezone ?? -4,
    enableServiceWorker: settings.enableServiceWorker ?? true,
    appUrl: origin(settings.appUrl),

    apiServer,
    apiBasePath,
    apiBase: `${apiBasePath}/v4`,
    /** Failed calls are told apart by this prefix, so it must begin no other server's address. */
    javaApiBase: origin(settings.coreServer),
    visitScheduleRootApi: visitServer,
    visitScheduleApi: `${visitServer}/api/v1`,
    visitScheduleAttachmentUrl: visitServer,
    machFormUrl: `${origin(settings.formsServer)}/`,
    socketUrl: `${origin(settings.socketServer)}/`,
    pushServerAPIUrl: `${origin(settings.pushServer)}/`,
    webhookMiddleware: `${origin(settings.webhookServer)}/hook/web/`,
    cmisApiBaseUrl: `${documentServer}/api/cmis/`,
    DOCUMENT_DOWNLOAD_URL: documentServer,
    assetUrl: `${assetServer}/c/`,
    appointmentBookingDocument: `${assetServer}/a/918/documents/agreement.pdf`,

    graphQlServer,
    graphQlMiddleware,
    apiGraphQl: `${graphQlServer}/graphql`,
    ostrevaGraphql: `${graphQlServer}/ostreva/graphql`,
    multisiteGraphql: `${graphQlServer}/multisite/graphql`,
    middlewareGraphQl: `${graphQlMiddleware}/graphql`,
    middlewareSyncGraphQl: `${graphQlMiddleware}/sync/graphql`,

    defaultCountryFlag: settings.defaultCountryFlag || 'us',
    // Without either, a phone field begins with the clinic's country.
    appointmentBookingCountryISO: settings.appointmentBookingCountryISO ?? '',
    appointmentBookingCountryCode: settings.appointmentBookingCountryCode ?? '',

    supportMail: settings.supportMail ?? '',
    supportMailTest: settings.supportMailTest ?? '',
    mailBannerUrl: settings.mailBannerUrl ?? '',

    oktaFlow: settings.oktaFlow ?? false,
    oktaBaseUrl: oktaBaseUrl ?? '',
    oktaIssuer: oktaBaseUrl ? `${oktaBaseUrl}oauth2/${settings.oktaAuthServerId || 'default'}` : '',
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
