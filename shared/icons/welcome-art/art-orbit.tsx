import { clsx } from 'clsx'
import type { CSSProperties } from 'react'
import { TILE_PX } from './tile-size'

const MARK_PX = 148
const INNER_RING_PX = 230
const OUTER_RING_PX = 380
/** In radians, so that the tiles of the two rings do not start in line. */
const OUTER_RING_TURN = 0.4

interface ArtRingProps {
  /** The diameter in px. */
  size: number
  tiles: readonly string[]
  reverse?: boolean
}

export interface ArtOrbitProps {
  /** The address of the picture in the middle. */
  mark: string
  markAlt?: string
  /** The addresses of each ring's pictures. */
  inner: readonly string[]
  outer?: readonly string[]
  /** For a band: smaller, and without the outer ring. */
  compact?: boolean
  /** Loads the mark before anything else. */
  priority?: boolean
  className?: string
  style?: CSSProperties
}

function ArtRing({ size, tiles, reverse }: ArtRingProps) {
  const box = { width: size, height: size }
  const edgeAt = (share: number) => size / 2 + (size / 2) * share - TILE_PX / 2
  return (
    <>
      <div className="art-ring" style={box} />
      <div className={clsx('art-spin', reverse && 'reverse')} style={box}>
        {tiles.map((address, place) => {
          const angle = (place / tiles.length) * 2 * Math.PI + (reverse ? OUTER_RING_TURN : 0)
          return (
            <img
              key={angle}
              className="art-tile"
              src={address}
              alt=""
              width={TILE_PX}
              height={TILE_PX}
              draggable={false}
              style={{ left: edgeAt(Math.cos(angle)), top: edgeAt(Math.sin(angle)) }}
            />
          )
        })}
      </div>
    </>
  )
}

export function ArtOrbit(props: ArtOrbitProps) {
  const { mark, markAlt = 'Quendal', inner, outer, compact, priority, className, style } = props
  return (
    <div className={clsx('art-orbit', className)} style={style}>
      <ArtRing size={INNER_RING_PX} tiles={inner} />
      {outer && !compact && <ArtRing size={OUTER_RING_PX} tiles={outer} reverse />}
      <div className="art-halo" />
      <img
        className="art-mark"
        src={mark}
        alt={markAlt}
        width={MARK_PX}
        height={MARK_PX}
        draggable={false}
        fetchPriority={priority ? 'high' : undefined}
        loading={priority ? 'eager' : undefined}
      />
    </div>
  )
}
