import { Environment, environmentRecord } from './environment-record';

/** Opened by this name, the app signs people in through the identity widget. */
const oktaHost = 'okta.localhost';

/**
 * Everything on one machine: one port, and a name below "localhost" for each server, so that each
 * is an origin of its own as in a deployment.
 */
export function localEnvironment(port: string, oktaFlow = false): Environment {
  const origin = (host: string) => `http://${host}${port && `:${port}`}`;
  return environmentRecord(
    {
      name: 'Local',
      alias: 'test',
      appUrl: origin(oktaFlow ? oktaHost : 'localhost'),
      apiServer: origin('api.localhost'),
      apiPath: 'clinic',
      graphQlServer: origin('api.localhost'),
      graphQlMiddleware: origin('middleware.localhost'),
      webhookServer: origin('api.localhost'),
      coreServer: origin('core.localhost'),
      visitServer: origin('visits.localhost'),
      formsServer: origin('forms.localhost'),
      assetServer: origin('files.localhost'),
      documentServer: origin('files.localhost'),
      socketServer: origin('socket.localhost'),
      pushServer: origin('push.localhost'),
      supportMailTest: 'support@vorabel.test',
      mailBannerUrl: `${origin('localhost')}/assets/organizations/vorabel/images/vb-logo.png`,
      oktaFlow,
      oktaBaseUrl: `${origin('id.localhost')}/`,
      oktaClientId: 'local',
      googleCaptchaSiteKey: 'local',
      captchaScriptUrl: `${origin('captcha.localhost')}/recaptcha/api.js`,
      regId: 'larkfield0booking000000000000001',
      bookingClinic: 'Larkfield Home Infusion',
      mapAPIKey: 'local',
      mapScriptUrl: `${origin('maps.localhost')}/maps/api/js`,
      geocoderUrl: `${origin('maps.localhost')}/maps/api/geocode/json`,
      videoScriptUrl: `${origin('video.localhost')}/video-client.js`,
      elevioKey: 'local',
      helpWidgetScriptUrl: `${origin('help.localhost')}/widget.js`,
    },
    false,
  );
}

// Tests and the local platform import this file outside a browser, where there is no page.
export const environment: Environment = localEnvironment(
  globalThis.location?.port ?? '',
  globalThis.location?.hostname === oktaHost,
);
