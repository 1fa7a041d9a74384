import { clsx } from 'clsx'
import type { ReactNode } from 'react'
import { ArtOrbit, type ArtOrbitProps } from './art-orbit'
// A file, since the shell's pages accept no style element and no style text in markup.
import './welcome-art.css'

/** The room that the words take under the orbit. */
const WORDS_PX = 120

export interface WelcomeArtProps extends ArtOrbitProps {
  title?: string
  /** Under the title. */
  line?: string
  /** Drawn over the art. */
  children?: ReactNode
}

/** App icons circling the product's mark. It has no size of its own: the caller's class or style gives it one. */
export function WelcomeArt({ title, line, className, style, children, ...orbit }: WelcomeArtProps) {
  const below = title ? WORDS_PX : 0
  const lift = { bottom: below, '--below': `${below}px` }
  return (
    <div className={clsx('art', orbit.compact && 'art-compact', className)} data-art="" style={style}>
      <div className="art-field one" />
      <div className="art-field two" />
      <div className="art-field three" />
      <ArtOrbit {...orbit} style={lift} />
      {title && (
        <div className="art-words">
          <div className="art-title">{title}</div>
          {line && <div className="art-line">{line}</div>}
        </div>
      )}
      {children}
    </div>
  )
}
