import { useCalm } from '@quendal/kit/presses/use-calm'
import { type ReactNode, useCallback, useState } from 'react'
import { KitButton } from '../../pieces/button'
import { BottomBar } from '../bottom-bar'
import type { SiteParts } from '../site-chrome'

/** More would fill the window, and be read by nobody. */
const MOST_NAMED = 5

const hostOf = (site: string) => URL.parse(site)?.host ?? site

interface HeldSites extends Required<Pick<SiteParts, 'loadsFrom' | 'onHeld'>> {
  /** Names the other websites that the page wants to load from, until the person lets it, or has said no. */
  readonly notice: ReactNode
}

/** The page chooses when it comes, and may have had the person press fast in its place. */
function LoadButton({ onPress }: { onPress(): void }) {
  const isCalm = useCalm(true)
  return (
    <KitButton size="sm" aria-disabled={!isCalm || undefined} onClick={() => isCalm && onPress()}>
      Load
    </KitButton>
  )
}

/** It stands outside the company's files, which could otherwise lay it under something that people press. */
export function useHeldSites(): HeldSites {
  const [loadsFrom, setLoadsFrom] = useState<readonly string[]>([])
  const [declined, setDeclined] = useState<readonly string[]>([])
  const [held, setHeld] = useState<readonly (readonly string[])[]>([])
  const onHeld = useCallback((sites: readonly string[]) => {
    setHeld((all) => [...all, sites])
    return () => setHeld((all) => all.filter((each) => each !== sites))
  }, [])
  const named = [...new Set(held.flat())].filter((site) => !declined.includes(site)).slice(0, MOST_NAMED)
  const notice = named.length > 0 && (
    <BottomBar>
      <span className="wrap-anywhere" data-held-sites={named.map(hostOf).join(' ')}>
        This page has more to load from {new Intl.ListFormat('en').format(named.map(hostOf))}, which could learn who you
        are, and what this company shows you.
      </span>
      <LoadButton key={named.join(' ')} onPress={() => setLoadsFrom([...loadsFrom, ...named])} />
      <KitButton size="sm" variant="plain" onClick={() => setDeclined([...declined, ...named])}>
        Not now
      </KitButton>
    </BottomBar>
  )
  return { loadsFrom, onHeld, notice }
}
