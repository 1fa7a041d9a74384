// Phone numbers without any React, for forms, imports and the desktop process alike.
export { splitPhoneExtension } from './grammar'
export { normalizePhoneE164, phoneKeyOrNull } from './normalize'
export { type ParsedPhone, parsePhone, phoneTelHref, smsBodyHref, smsHref, telHref } from './parse'
export { PHONE_REFUSAL_WORDS, PhoneRefused, type RefusalReason } from './refusals'
