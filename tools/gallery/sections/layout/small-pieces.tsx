/*
 * Sets out small controls in their variants: score rings, switches, toggles, a scroll area and
 * loaders. Nothing here holds state: the switches and toggles get a default and look after
 * themselves. Most samples are a list of variants turned into elements, so a further variant is
 * one more word in its list.
 */
import { LoadingSpinner } from '@quendal/design-system/loaders'
import { ScoreRing } from '@quendal/design-system/score-ring'
import { ScrollArea } from '@quendal/design-system/scroll-area'
import { Switch } from '@quendal/design-system/switch'
import { ToggleGroup, ToggleGroupItem } from '@quendal/design-system/toggle'
import { Example } from '../../example'

export const title = 'Small pieces'

/**
 * Gives Order 4700 to Order 4719, twenty lines, which are more than the low scroll area can show
 * at once.
 */
const LINES = Array.from({ length: 20 }, (_, index) => `Order ${4700 + index}`)

/**
 * Needs no hooks, as no sample has to know what another one does.
 */
export default function SmallPieces() {
  // The scores end with `null`, for a value that is not known, and `String` turns it into a usable
  // key. The same keys come twice among the rings, which is allowed because each `map` gives React
  // a list of its own. In the toggles Day is chosen at first and Month is disabled, so each
  // variant shows a chosen, a free and a locked item side by side.
  return (
    <>
      <Example title="Scores" className="items-start gap-6">
        {[92, 60, 20, null].map((score) => (
          <ScoreRing key={String(score)} pct={score} label="Speed" />
        ))}
        {[92, 60, 20, null].map((score) => (
          <ScoreRing key={String(score)} pct={score} label="Speed" variant="lighthouse" suffix="" size={80} />
        ))}
        <ScoreRing pct={30} track="score" size={48} label="Speed" />
      </Example>
      <Example title="Switches">
        {['md', 'sm'].map((size) => (
          <span key={size} className="flex gap-2">
            <Switch size={size} aria-label={`On, ${size}`} defaultChecked />
            <Switch size={size} aria-label={`Off, ${size}`} />
            <Switch size={size} aria-label={`Locked, ${size}`} defaultChecked disabled />
          </span>
        ))}
      </Example>
      <Example title="Toggles">
        {['default', 'outline', 'switch'].map((variant) => (
          <ToggleGroup
            key={variant}
            type="single"
            defaultValue="Day"
            variant={variant}
            aria-label={`Range, ${variant}`}
          >
            {['Day', 'Week', 'Month'].map((range) => (
              <ToggleGroupItem key={range} value={range} disabled={range === 'Month'}>
                {range}
              </ToggleGroupItem>
            ))}
          </ToggleGroup>
        ))}
      </Example>
      <Example title="Scroll area">
        <ScrollArea className="h-32 w-48 rounded-group border">
          <ul className="p-3">
            {LINES.map((line) => (
              <li key={line}>{line}</li>
            ))}
          </ul>
        </ScrollArea>
      </Example>
      <Example title="Waiting" className="items-start gap-6">
        {['dots', 'bars', 'brain', 'minimal', 'workflow'].map((variant) => (
          <LoadingSpinner key={variant} variant={variant} />
        ))}
      </Example>
    </>
  )
}
