import { Environment, environmentRecord } from './environment-record';

/**
 * Everything on one machine: one port, and a name below "localhost" for each server, so that each
 * is an origin of its own as in a deployment.
 */
export function localEnvironment(port: string): Environment {
  const origin = (host: string) => `http://${host}${port && `:${port}`}`;
  return environmentRecord(
    {
      name: 'Local',
      alias: 'test',
      appUrl: origin('localhost'),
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
      oktaBaseUrl: `${origin('id.localhost')}/`,
      oktaClientId: 'local',
      googleCaptchaSiteKey: 'local',
      captchaScriptUrl: `${origin('captcha.localhost')}/recaptcha/api.js`,
      elevioKey: 'local',
      helpWidgetScriptUrl: `${origin('help.localhost')}/widget.js`,
    },
    false,
  );
}

// Tests and the local platform import this file outside a browser, where there is no page.
export const environment: Environment = localEnvironment(globalThis.location?.port ?? '');
