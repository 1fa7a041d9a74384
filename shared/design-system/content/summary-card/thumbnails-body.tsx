/*
 * Draws a grid of square pictures or colour swatches, up to the limit. Thumbnail decides whether
 * an item is a button, a link or plain, and where its caption goes; Picture fills the square.
 * Where an item can be pressed, Named replaces whatever the picture would say by one clear name.
 */
import { cn } from '@quendal/design-system/cn'
import { HostLink } from '@quendal/design-system/links'
import { FreeTile } from '@quendal/design-system/tile'
import type { ReactNode } from 'react'
import { isCaptioned, type SummaryThumbnails } from './body'
import { swatchInk } from './swatch-ink'

type Item = SummaryThumbnails['items'][number]

/**
 * Columns are at least 72 pixels wide with gaps of 8 and share what is left over. In 320 pixels
 * that makes four columns of (320 - 3 * 8) / 4 = 74. The estimated height rests on the same
 * numbers.
 */
export const THUMBNAILS_CLASS = 'grid grid-cols-[repeat(auto-fill,minmax(4.5rem,1fr))] gap-2'

/** A light picture is seen on a dark tile, and a dark one on a light tile, whatever the page's colours. */
const GROUNDS = new Map([
  ['light', 'bg-[#1e1f24]'],
  ['dark', 'bg-[#f4f4f6]'],
])

/**
 * An ink that is missing or unknown gets the muted ground. Without an image the swatch colour is
 * set inline and covers that ground.
 */
function Picture({ item: { src, alt, swatch, caption, ink = '', fit } }: { item: Item }) {
  // The caption is written on the swatch itself, and without one the swatch's own value is. If
  // swatchInk finds no ink, the text keeps the foreground colour of its class.
  const swatchText = isCaptioned(caption) ? caption : swatch
  return (
    <span
      className={cn(
        'flex aspect-square w-full items-end overflow-hidden rounded-lg border',
        GROUNDS.get(ink) ?? 'bg-muted',
      )}
      style={src ? undefined : { backgroundColor: swatch }}
    >
      {src ? (
        <img
          src={src}
          alt={alt}
          loading="lazy"
          className={cn('size-full', fit === 'contain' ? 'object-contain p-1' : 'object-cover')}
        />
      ) : (
        swatch && (
          <span
            data-summary-card-swatch-label=""
            title={swatchText}
            className="w-full truncate p-1 text-footnote text-foreground"
            style={{ color: swatchInk(swatch) }}
          >
            {swatchText}
          </span>
        )
      )}
    </span>
  )
}

/** Named by a text of its own, since what a picture shows may be no name. */
function Named({ name, children }: { name: string; children: ReactNode }) {
  // The children are hidden from assistive technology, or the image's alt and the swatch's text
  // would be read in addition to the name.
  return (
    <>
      <span className="sr-only">{name}</span>
      <span aria-hidden>{children}</span>
    </>
  )
}

/**
 * onOpen wins over href when an item has both. The caption stands below the square unless a swatch
 * without an image already shows it inside, so it never appears twice.
 */
function Thumbnail({ item }: { item: Item }) {
  const { alt, src, swatch, caption, href, onOpen } = item
  const picture = <Picture item={item} />
  return (
    <li aria-label={src ? undefined : alt} className="min-w-0">
      {onOpen ? (
        <FreeTile variant="bare" className="w-full p-0" onClick={() => onOpen()}>
          <Named name={`Open ${alt}`}>{picture}</Named>
        </FreeTile>
      ) : href ? (
        <HostLink href={href} className="focus-ring block rounded-lg">
          <Named name={alt}>{picture}</Named>
        </HostLink>
      ) : (
        picture
      )}
      {isCaptioned(caption) && (src || !swatch) && (
        <span title={caption} className="block h-5 truncate text-footnote/5 text-muted-foreground">
          {caption}
        </span>
      )}
    </li>
  )
}

export function SummaryThumbnailsBody({ body, limit }: { body: SummaryThumbnails; limit: number }) {
  return (
    <ul data-summary-card-thumbnails="" className={THUMBNAILS_CLASS}>
      {body.items.slice(0, limit).map((item) => (
        <Thumbnail key={item.key} item={item} />
      ))}
    </ul>
  )
}
