export { isBareHttpStatus } from './http-status'
export { toPlainJobError } from './plain-job-error'
export { type ProviderVerdict, providerErrorSentence } from './provider'
export { noteActionRefusal, type RefusalNote } from './refusal-notes'
