import { cn } from '@quendal/design-system/cn'
import type { OrganizationMarkProps } from '@quendal/design-system/organization-mark'
import { useState } from 'react'
import { CompanyMark } from './company-mark'
import { LetterTile } from './favorite-tile'
import { AUTOMATIC_KINDS } from './sections'
import type { TileApp } from './tile-app'

/** Smaller pictures are tracking pixels and favicons, which would be a blur on a tile. */
const MIN_PICTURE_PX = 16

function MarkOfApp({ app, ...props }: OrganizationMarkProps & { app: TileApp }) {
  const { company, companyAbbreviation, companyColor, companyLogo } = app
  const mark = { name: company, abbreviation: companyAbbreviation, color: companyColor, logoUrl: companyLogo }
  return <CompanyMark {...mark} {...props} />
}

export function AppPicture({ app }: { app: TileApp }) {
  if (AUTOMATIC_KINDS.has(app.kind ?? null) && !app.ownIcon && !app.unlisted && app.company) {
    return <MarkOfApp app={app} size="fill" data-app-company-mark="" />
  }
  const { icon, name, awaitsPicture } = app
  return icon ? <LoadedPicture address={icon} name={name} isStandIn={awaitsPicture} /> : <LetterTile name={name} />
}

/**
 * A picture shows only once it has loaded well. Until a new one has, the one before it stays. Nearly all are there within a
 * few frames: what stood there meanwhile would flash across the whole home at each start.
 */
function LoadedPicture({ address, name, isStandIn }: { address: string; name: string; isStandIn?: boolean }) {
  const [shown, setShown] = useState<string | null>(null)
  const [standIn] = useState(isStandIn ? address : null)
  const isLargeEnough = ({ naturalWidth, naturalHeight }: HTMLImageElement) =>
    Math.min(naturalWidth, naturalHeight) >= MIN_PICTURE_PX

  return (
    <>
      {shown === null && (
        <span className="appear-late block size-full">
          <LetterTile name={name} />
        </span>
      )}
      {[...new Set([shown ?? address, address])].map((src) => (
        <img
          key={src}
          src={src}
          alt=""
          draggable={false}
          data-app-picture=""
          hidden={src !== shown}
          className={cn('size-full rounded-tile object-contain', src === standIn && 'appear-late')}
          onLoad={({ currentTarget }) => setShown(isLargeEnough(currentTarget) ? src : null)}
          onError={() => setShown(null)}
        />
      ))}
    </>
  )
}

/**
 * The organization's mark on an app that has a picture of its own, which would not show whose app it is. It comes with that
 * picture, or with what stands in for it.
 */
export function OrganizationBadge({ app }: { app: TileApp }) {
  return (
    <span
      data-slot="organization-badge"
      className="absolute -top-1.5 -left-1.5 flex rounded-[7px] bg-control p-[3px] shadow-control in-[button:has(.appear-late)]:appear-late"
    >
      <MarkOfApp app={app} size="xs" />
    </span>
  )
}
