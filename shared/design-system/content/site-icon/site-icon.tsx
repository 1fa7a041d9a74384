/*
 * Draws a site's icon as an image, or a glyph once no candidate is left. Each failure moves a
 * place forward in the candidate list and is noted in the shared list of failed icons, which is
 * read again on every draw. A failure without a network does neither: the glyph is shown until the
 * network is back, and then the same candidate is tried again.
 */
import { cn } from '@quendal/design-system/cn'
import { MOTION_PULSE } from '@quendal/design-system/layers/motion'
import { GlobeGlyph } from '@quendal/icons/glyphs'
import { isOffline } from '@quendal/kit/net-errors'
import { type ComponentType, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { type IconCandidate, iconCandidates, usableFrom } from './candidates'
import { failedIcons } from './failed-icons'
import { siteHostname } from './host-names'

export interface SiteIconProps {
  site?: string | null
  iconUrl?: string | null
  /** Drawn when the site has no icon. */
  fallback?: ComponentType<{ className?: string; size?: number }>
  /** In px. */
  size?: number
  className?: string
}

/**
 * The key holds the host and the given address, so two paths on one host keep their state, while
 * another host or address mounts a new search from place 0.
 */
export function SiteIcon(props: SiteIconProps) {
  // Another site begins anew.
  return <SearchedIcon key={`${siteHostname(props.site)} ${props.iconUrl}`} {...props} />
}

function SearchedIcon({ site, iconUrl, fallback: Fallback = GlobeGlyph, size, className }: SiteIconProps) {
  const [place, setPlace] = useState(0)
  const [waitsForNetwork, setWaitsForNetwork] = useState(false)
  const candidates = iconCandidates(site, iconUrl)
  // May lie beyond place, as addresses known to have failed are skipped; -1 leaves no candidate
  // and so gives the glyph.
  const usable = usableFrom(candidates, place)
  const candidate = waitsForNetwork ? undefined : candidates[usable]
  const box = size === undefined ? undefined : { width: size, height: size }

  useEffect(() => {
    if (!waitsForNetwork) return
    const again = () => setWaitsForNetwork(false)
    // It may be back already.
    if (!isOffline()) again()
    window.addEventListener('online', again)
    return () => window.removeEventListener('online', again)
  }, [waitsForNetwork])

  function fail(failed: IconCandidate): void {
    if (isOffline()) setWaitsForNetwork(true)
    else {
      failedIcons.add(failed.src)
      // Goes on from the one that failed and not from place: with place 0 and the first address
      // already known as bad, usable is 1 and the search continues at 2.
      setPlace(usable + 1)
    }
  }

  if (!candidate) {
    const room = size === undefined ? 'size-full' : 'shrink-0'
    return <Fallback className={cn(room, 'text-muted-foreground', className)} size={size} />
  }
  return (
    <span aria-hidden className={cn('relative inline-flex shrink-0 overflow-hidden rounded-sm', className)} style={box}>
      <IconImage key={candidate.src} candidate={candidate} onFail={() => fail(candidate)} />
    </span>
  )
}

function IconImage({ candidate: { src, rejectWidth }, onFail }: { candidate: IconCandidate; onFail: () => void }) {
  const image = useRef<HTMLImageElement>(null)
  const [isLoaded, setLoaded] = useState(false)

  function judge(): void {
    const width = image.current?.naturalWidth ?? 0
    // A placeholder loads without an error, so only its width can tell it from an icon.
    if (rejectWidth?.(width)) onFail()
    else setLoaded(true)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: an image from the cache may be complete before it is heard.
  useLayoutEffect(() => {
    // A broken image can be complete too, but with width 0, and is left to the error event. In a
    // layout effect a cached icon is judged before the first paint, so the pulse does not flash.
    if (image.current?.complete && image.current.naturalWidth > 0) judge()
  }, [])

  return (
    <>
      {!isLoaded && <span className={cn('absolute inset-0 bg-muted', MOTION_PULSE)} />}
      <img
        ref={image}
        src={src}
        alt=""
        referrerPolicy="no-referrer"
        draggable={false}
        className={cn('size-full object-contain', !isLoaded && 'opacity-0')}
        onLoad={judge}
        onError={onFail}
      />
    </>
  )
}
