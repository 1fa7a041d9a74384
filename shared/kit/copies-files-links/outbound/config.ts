import { OWN_DOMAINS, PHOTO_LIBRARY, UTM_SOURCE } from '../../pages/own-domains'
import { globalSlot } from '../../values/global-slot'

type Params = Readonly<Record<string, string>>

export interface OutboundConfig {
  /** Added to outbound addresses, in this order. */
  readonly params: Params
  readonly ownDomains: readonly string[]
  /** What takes the place of `params` for a domain and its subdomains. */
  readonly hostParams: Readonly<Record<string, Params>>
}

/** Read afresh for every address, so that whoever replaces `config` in the slot changes all later ones. */
export function outboundConfig(): OutboundConfig {
  return globalSlot<{ config: OutboundConfig }>('quendal.kit.outbound-referral', () => ({
    config: {
      params: { utm_source: UTM_SOURCE, utm_medium: 'referral' },
      ownDomains: OWN_DOMAINS,
      hostParams: { [PHOTO_LIBRARY.domain]: { utm_source: PHOTO_LIBRARY.applicationName, utm_medium: 'referral' } },
    },
  })).config
}
