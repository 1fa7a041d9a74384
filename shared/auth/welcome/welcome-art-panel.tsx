import { cn } from '@quendal/design-system/cn'
import { welcomeArtWithTiles } from '@quendal/icons/welcome-art'
import { useSyncExternalStore } from 'react'

export interface WelcomeArtPanelProps {
  title?: string
  /** The address of the picture in the middle; the application's own icon without one. */
  mark?: string
  markAlt?: string
  line?: string
  /** It has no size but the one given here. */
  className?: string
  compact?: boolean
}

function onFocusChange(listener: () => void): () => void {
  const listening = new AbortController()
  for (const event of ['focus', 'blur']) window.addEventListener(event, listener, { signal: listening.signal })
  return () => listening.abort()
}

export function WelcomeArtPanel({ className, ...props }: WelcomeArtPanelProps) {
  // Without a graphics card turning rings keep a core busy, which the app that opens in front of them needs.
  const inFront = useSyncExternalStore(onFocusChange, () => document.hasFocus())
  return welcomeArtWithTiles({ ...props, className: cn(!inFront && '**:[animation-play-state:paused]', className) })
}
