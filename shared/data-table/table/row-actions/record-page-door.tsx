import { useRowLink } from '@quendal/data-table/model/live/row-link'
import { ExternalLinkGlyph } from '@quendal/icons/glyphs'
import { TapTargetButtonTransparent } from '@quendal/tap-target'

/** The way to a row's own page, which can also be opened beside this one. */
export function RecordPageDoor({ href }: { href: string }) {
  const linkOf = useRowLink()
  return (
    <TapTargetButtonTransparent
      tone="muted"
      href={linkOf(href)}
      icon={<ExternalLinkGlyph />}
      ariaLabel="Open full page"
      tooltip="Open full page"
      data-orvek-table-icon-action=""
      data-orvek-record-page-door=""
      onClick={(event) => event?.stopPropagation()}
    />
  )
}
