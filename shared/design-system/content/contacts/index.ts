export {
  type AddressCheck,
  type ContactValuesHost,
  ContactValuesHostProvider,
  useContactValuesHost,
  type WebSearchSnapshot,
  type WebSearchStore,
} from './host'
export { CONTACT_STATE_LABEL, type ContactState } from './state'
export { AddressValue, type AddressValueProps } from './values/address-value'
export { ContactValue, type ContactValueProps } from './values/contact-value'
export { EmailValue, type EmailValueProps } from './values/email-value'
export { PhoneValue, type PhoneValueProps } from './values/phone-value'
export { SocialHandleValue, type SocialHandleValueProps } from './values/social-handle-value'
export { SocialMark, type SocialMarkProps } from './values/social-mark'
export { UrlValue, type UrlValueProps } from './values/url-value'
