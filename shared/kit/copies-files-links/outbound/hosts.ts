import { isWithinDomain } from '../../pages/own-domains'
import { type OutboundConfig, outboundConfig } from './config'

const LOOPBACK_HOSTS = ['127.0.0.1', '[::1]', '::1']

export const isWebAddress = (address: string): boolean => /^https?:\/\//i.test(address)

/** The host of a web address, in lower case; the empty text for any other address. */
export function webHostOf(address: string): string {
  if (!/^(https?:)?\/\//i.test(address)) return ''
  return URL.parse(address.startsWith('//') ? `https:${address}` : address)?.hostname ?? ''
}

export function isOwnHost(host: string, config: OutboundConfig = outboundConfig()): boolean {
  const name = host.toLowerCase().replace(/\.$/, '')
  if (LOOPBACK_HOSTS.includes(name) || name.endsWith('.localhost')) return true
  return config.ownDomains.some((domain) => isWithinDomain(name, domain))
}

/** Whether the address leads to another site. */
export function isOutboundUrl(address: unknown): boolean {
  const host = typeof address === 'string' ? webHostOf(address.trim()) : ''
  return host !== '' && !isOwnHost(host)
}
