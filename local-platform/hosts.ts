import { LOCAL_APEX } from '@quendal/settings'
import { DEMO_ORGANIZATIONS } from './demo'

export const COMPANY_LABELS = Object.values(DEMO_ORGANIZATIONS).map(({ slug }) => slug)

/** The first label of every host. `widgets` and `elsewhere` play other people's web sites. */
export const HOST_LABELS = [
  'www',
  'database',
  'chat',
  'releases',
  'control',
  'widgets',
  'elsewhere',
  ...COMPANY_LABELS,
] as const

export type HostLabel = (typeof HOST_LABELS)[number]

export const hostName = (label: string) => `${label}.${LOCAL_APEX}`

/** For tests: a site that has not even its domain in common with the platform. */
export const FOREIGN_HOST = 'foreign.localhost'

/** For tests: a site to which only a proxy leads. No computer asks one for what is its own, such as `*.localhost`. */
export const DISTANT_HOST = 'distant.test'

export const labelOf = (address: string): HostLabel | undefined => {
  const { hostname } = new URL(address)
  return HOST_LABELS.find((label) => hostName(label) === hostname)
}

/** The origin of another host of the platform that `address` belongs to. */
export function originOf(label: string, address: string): string {
  const sibling = new URL(address)
  sibling.hostname = hostName(label)
  return sibling.origin
}
