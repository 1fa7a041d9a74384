import type { Word } from '@quendal/design-system/attributes'
import type { ContactValueLook } from '../frame/contact-value-frame'
import { AddressValue, type AddressValueProps } from './address-value'
import { EmailValue, type EmailValueProps } from './email-value'
import { PhoneValue, type PhoneValueProps } from './phone-value'
import { SocialHandleValue, type SocialHandleValueProps } from './social-handle-value'
import { UrlValue, type UrlValueProps } from './url-value'

export interface ContactValueProps
  extends ContactValueLook,
    Pick<EmailValueProps, 'wrap'>,
    Pick<PhoneValueProps, 'defaultCallingCode'>,
    Pick<AddressValueProps, 'multiline'>,
    Pick<SocialHandleValueProps, 'platform' | 'followers' | 'name'>,
    Pick<UrlValueProps, 'title' | 'icon'> {
  type: Word<'email' | 'phone' | 'address' | 'social' | 'url'>
  /** A stored phone number may well be a number. */
  value: string | number | null | undefined
}

/** A contact value whose type is data. */
export function ContactValue(props: ContactValueProps) {
  const {
    type,
    value: stored,
    wrap,
    defaultCallingCode,
    multiline,
    platform,
    followers,
    name,
    title,
    icon,
    ...look
  } = props
  const value = String(stored ?? '')
  switch (type) {
    case 'email':
      return <EmailValue {...look} email={value} wrap={wrap} />
    case 'phone':
      return <PhoneValue {...look} phone={value} defaultCallingCode={defaultCallingCode} />
    case 'address':
      return <AddressValue {...look} address={value} multiline={multiline} />
    case 'social':
      return <SocialHandleValue {...look} {...{ value, platform, followers, name }} />
    case 'url':
      return <UrlValue {...look} url={value} title={title} icon={icon} />
    default:
      return null
  }
}
