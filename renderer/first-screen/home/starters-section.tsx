import type { FirstScreenBridge, HomeStarter } from '@quendal/bridges/contract'
import { AppTile } from './app-tile'
import { StartPageSection } from './start-page-section'

interface StartersSectionProps {
  bridge: FirstScreenBridge
  starters: readonly HomeStarter[]
  className?: string
}

export function StartersSection({ bridge, starters, className }: StartersSectionProps) {
  if (starters.length === 0) return null
  return (
    <StartPageSection title="Starters" data-starters="" className={className}>
      {starters.map(({ key, name, icon }) => (
        <AppTile key={key} bridge={bridge} app={{ id: key, name, company: 'Starter', icon }} />
      ))}
    </StartPageSection>
  )
}
