import { isWithinDomain } from '../../pages/own-domains'
import { type AddressParts, joinAddress, keyOfPair, splitAddress } from './address-parts'
import { outboundConfig } from './config'
import { isOutboundUrl, webHostOf } from './hosts'

/** An address is signed when its query holds every key of one of these. */
const SIGNED_KEYS = [
  ...[
    'x-amz-signature',
    'x-amz-credential',
    'x-amz-security-token',
    'signature',
    'key-pair-id',
    'x-goog-signature',
    'x-goog-credential',
    'googleaccessid',
    'token',
    'access_token',
    'id_token',
    'refresh_token',
    'client_secret',
    'api_key',
    'apikey',
    'password',
    'jwt',
    'otp',
  ].map((key) => [key]),
  ['code', 'state'],
  ['sig', 'sv'],
]
const SIGNED_PATH = /\/storage\/v1\/(object|render\/image)\/sign\//i
const USER_INFORMATION = /^(https?:)?\/\/[^/]*@/i

/** One more parameter would break a signature, and an address with a secret is nobody's to rewrite. */
function isSigned({ base, pairs }: AddressParts): boolean {
  const keys = new Set(pairs.map(keyOfPair))
  return (
    USER_INFORMATION.test(base) ||
    SIGNED_PATH.test(base) ||
    SIGNED_KEYS.some((all) => all.every((key) => keys.has(key)))
  )
}

/** An outbound address with the parameters that tell the other site where the visit came from. */
export function withReferral(address: string): string {
  const { params, hostParams } = outboundConfig()
  const parts = splitAddress(address.trim())
  if (Object.keys(params).length === 0 || !isOutboundUrl(address) || isSigned(parts)) return address

  const host = webHostOf(parts.base)
  const [, chosen = params] = Object.entries(hostParams).find(([domain]) => isWithinDomain(host, domain)) ?? []
  const names = Object.keys(chosen).map((name) => name.toLowerCase())
  const kept = parts.pairs.filter((pair) => !names.includes(keyOfPair(pair)))
  const added = Object.entries(chosen).map((pair) => pair.map(encodeURIComponent).join('='))
  return joinAddress({ ...parts, pairs: [...kept, ...added] })
}
