// Records that an answer names, by a link or as a reference, open where they are shown.
import type { ReferenceDoor } from '@quendal/agents-ui/host'
import type { TapTargetLinkComponent } from '@quendal/design-system/link-slot'
import { configureEntityRefs, type EntityRefHost, recordRouteFor, webAddressOf } from '@quendal/records/entity-refs'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import { resolveRecordType } from '@quendal/records/record-types'
import type { AppFunctions } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { appletPlaceOf } from '../applet-view/applet-path'

/** Applets open on this page, and all other records on the web site. */
function addressOf(type: string, id: string): string | undefined {
  if (type === 'app') return `/apps/${encodeURIComponent(id)}`
  const path = recordRouteFor.get(type)?.(id)
  return path && webAddressOf(path)
}

/** The page follows links to applets itself, unless they ask for another window. */
const RecordLink: TapTargetLinkComponent = ({ href, prefetch: _, target, rel, ...props }) =>
  appletPlaceOf(href) ? <a {...props} href={href} /> : <WebPageLink {...props} {...{ target, rel, href }} />

const hostWith = (
  iconOf: (type: string) => React.ComponentType<{ className?: string }> | undefined,
): EntityRefHost => ({
  registry: {
    canonical: (token) => resolveRecordType(token) ?? token,
    describe: (type) => ({ Icon: iconOf(type), hrefFor: (id) => addressOf(type, id) }),
  },
  Link: RecordLink,
})

/** Returns the function that takes it back. The marks of the types load late, since they are many. */
export function offerRecordLinks(): () => void {
  let isOffered = true
  configureEntityRefs(hostWith(() => undefined))
  import('@quendal/records-ui/record-type-glyph').then(
    ({ recordTypeGlyph }) => isOffered && configureEntityRefs(hostWith(recordTypeGlyph)),
    (failure) => console.error('[applets] the marks of record types did not load', failure),
  )
  return () => {
    isOffered = false
    configureEntityRefs(undefined)
  }
}

const NO_DOOR: ReferenceDoor = {
  canOpen: false,
  title: '',
  primaryHref: null,
  activate: () => {},
  newTabHref: null,
  peek: null,
  trashed: false,
}

/** How a record opens that an agent points to. Where it names no record, there is nothing to open. */
export const referenceDoor: AppFunctions['useReferenceDoor'] = (type, { id }, name) => {
  const address = id && addressOf(resolveRecordType(type) ?? type, id)
  if (!address) return NO_DOOR
  return { ...NO_DOOR, canOpen: true, title: `Open ${name}`, primaryHref: address, newTabHref: webAddressOf(address) }
}
