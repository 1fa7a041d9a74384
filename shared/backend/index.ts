// Requests to the platform's own services, with the person's credentials and organization. `data` and `intelligence` send
// theirs through it; pages do not come here.

export { type ApiOptions, type ApiRequestInfo, type BackendApi, createApi, newRequestId, type SentCall } from './api'
export {
  API_KEY_PREFIX,
  CREDENTIAL_HEADERS,
  type Credential,
  type CredentialSource,
  type CredentialsLike,
  credentialSource,
  credentialToHeaders,
} from './credentials'
export { isDeploymentDrain } from './drain'
export type { ApiArguments, ApiCallOptions, BackendOperation, ResponseKind } from './operation'
export { apiOverTransport } from './over-transport'
export {
  matchOrganizationField,
  type OrganizationContextCode,
  OrganizationContextError,
  type OrganizationSource,
  requireOrganizationId,
  withOrganizationHeader,
} from './request-organization'
export { classifyTransportError, type TransportProblem } from './transport-problem'
export { BackendApiError, OrvekApiError } from './wire'
