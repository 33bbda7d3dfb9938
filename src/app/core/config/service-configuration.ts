/*
 * Makes functions that build an `ApiConfiguration` for one service, whose address is looked up in
 * three layers of settings.
 */
import { ApiConfiguration } from '../../base/api/api-configuration';
import { appEnvironment } from './environment';

type ServiceAddress =
  | 'API_BASE_PATH'
  | 'FORM_SERVICE_BASE_PATH'
  | 'TELEHEALTH_WEB_API_BASE'
  | 'SCHEDULER_CACHE_API_BASE'
  | 'NOTIFICATION_SERVICE_URL';
type Layer = Partial<Record<ServiceAddress, string>> | null | undefined;

/** Finds a service's address: from `over`, else from runtime-config.js, else the built-in one. */
export function serviceConfiguration(
  key: ServiceAddress,
  { over, withCredentials = false }: { over?: () => Layer; withCredentials?: boolean } = {},
): () => ApiConfiguration {
  // The layers are merged at each call, so values that change after this function was made still
  // count.
  return () => {
    // The last layer that has the key wins, even with an empty text; a null or undefined layer
    // adds nothing.
    const layers = { ...appEnvironment, ...window.tarnelRuntimeConfig, ...over?.() };
    return new ApiConfiguration({ basePath: layers[key], withCredentials });
  };
}
