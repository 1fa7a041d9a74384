import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'

const FIELDS = [
  'signedIn',
  'related',
  'email',
  'avatarUrl',
  'accountHref',
  'firstName',
  'manages',
  'homeHref',
  'homeLabel',
]

/** The viewer as pages may see it: whatever else the record holds stays with the site. */
export function viewerForPages(viewer: unknown): Readonly<Record<string, unknown>> {
  if (!isRecord(viewer)) return {}
  return Object.fromEntries(
    FIELDS.filter((name) => Object.hasOwn(viewer, name)).map((name) => [name, ownValue(viewer, name)]),
  )
}
