import { ApiConfiguration } from '../../base/api/api-configuration';
import { appEnvironment } from './environment';

type ServiceAddress =
  | 'API_BASE_PATH'
  | 'FORM_SERVICE_BASE_PATH'
  | 'TELEHEALTH_WEB_API_BASE'
  | 'SCHEDULER_CACHE_API_BASE'
  | 'NOTIFICATION_SERVICE_URL';
type Layer = Partial<Record<ServiceAddress, string>> | null | undefined;

/** Finds a service's address: the built-in one, overridden by runtime-config.js, and that by `over`. */
export function serviceConfiguration(
  key: ServiceAddress,
  { over, withCredentials = false }: { over?: () => Layer; withCredentials?: boolean } = {},
): () => ApiConfiguration {
  return () => {
    const layers = { ...appEnvironment, ...window.tarnelRuntimeConfig, ...over?.() };
    return new ApiConfiguration({ basePath: layers[key], withCredentials });
  };
}
