// Filled in by the deployment: each text between "#{" and "}#" is replaced by its value.
// Without a deployment, or when the service address is none, the built-in settings hold.
// The app doesn't read `PRACTICE_API_BASE`, `rum` and `inactivity`: the time until the sign-out is built in.
(function () {
  var config = {
    API_BASE_PATH: '#{tarnel.patientServiceUrl.apiBase}#',
    APP_BASE_PATH: '#{tarnel.patientServiceUrl.appBase}#',
    PRACTICE_API_BASE: '#{tarnel.qx.practiceApiPath}#',
    SCHEDULER_CACHE_API_BASE: '#{tarnel.qx.schedulerCacheApiPath}#',
    featureFlags: {},
    rum: {
      applicationId: '#{tarnel.qx.datadog.rum.portal.applicationId}#',
      clientToken: '#{tarnel.qx.datadog.rum.portal.clientToken}#',
    },
    serverLogging: {
      enabled: '#{tarnel.qx.serverLogging.enabled}#'.trim().toLowerCase() === 'true',
      postIntervalMs: parseInt('#{tarnel.qx.serverLogging.postIntervalMs}#', 10),
    },
    inactivity: {
      warningMinutes: parseFloat('#{tarnel.qx.inactivity.warningMinutes}#'),
      logoffMinutes: parseFloat('#{tarnel.qx.inactivity.logoffMinutes}#'),
    },
  };
  if (/^https?:\/\//.test(config.API_BASE_PATH)) window.tarnelRuntimeConfig = config;
})();
