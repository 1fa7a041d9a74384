export { isBareHttpStatus } from './http-status'
export { type PlainJobError, toPlainJobError } from './plain-job-error'
export { type ProviderVerdict, providerErrorSentence } from './provider'
export { type ActionRefusal, noteActionRefusal, type RefusalNote } from './refusal-notes'
