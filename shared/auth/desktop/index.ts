export { osSecretCipher, type SecretCipher } from './cipher'
export { type LoopbackPages, loopbackPages } from './loopback-pages'
export {
  type Callback,
  CallbackCancelledError,
  type CallbackParams,
  CallbackTimeoutError,
  LoopbackReceiver,
  PortBusyError,
  parseCallback,
} from './loopback-receiver'
export { cookiePortOf, heldOrganization, holdOrganization, SHARED_CHOICE } from './organization-choice'
export { SealedValues, type ValueStore } from './sealed-values'
export { SessionVault, type StoredIdentity } from './session-vault'
export { vaultStorage } from './vault-storage'
