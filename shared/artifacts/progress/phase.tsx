import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Tile } from '@quendal/design-system/tile'
import { ChevronDownGlyph, ChevronRightGlyph, CircleCheckGlyph, CircleGlyph } from '@quendal/icons/glyphs'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { useFirstOfMany } from '../guide/first-of-many'
import { Meter } from '../guide/meter'
import { PhaseGlyph, phaseBar } from './phase-look'
import { type ProgressPhase, type ProgressStep, progressOf } from './progress-data'

interface PhaseProps {
  phase: ProgressPhase
  /** The steps that the filters let through. */
  steps: readonly ProgressStep[]
  /** The phase's place among those that are shown. */
  place: number
  done: readonly string[]
  isOpen: boolean
  onToggle(): void
  onTick(id: string, isDone: boolean): void
  onTickAll(isDone: boolean): void
}

export function Phase({ phase, steps, place, done, isOpen, onToggle, onTick, onTickAll }: PhaseProps) {
  const all = progressOf(phase.steps, done)
  const isAllDone = all.done === all.total
  const [drawn, more] = useFirstOfMany(steps)
  const counts = `${all.done}/${all.total} ${all.percent}%`
  const Chevron = isOpen ? ChevronDownGlyph : ChevronRightGlyph
  return (
    <li className="flex min-w-0 flex-col gap-2">
      <Tile
        variant="quiet"
        wrapTitle
        aria-expanded={isOpen}
        icon={<PhaseGlyph name={phase.name} />}
        title={phase.name}
        line={phase.description}
        end={
          <span className="flex items-center gap-2 text-footnote text-muted-foreground tabular-nums">
            <span className="@max-[24rem]:hidden">{counts}</span>
            <Chevron className="size-4" />
          </span>
        }
        onClick={onToggle}
      />
      {all.total > 0 && (
        <div className="flex flex-wrap items-end justify-end gap-x-3 px-2">
          <div className="min-w-[min(12rem,100%)] flex-1">
            <Meter label="Progress" value={all.percent} indicatorClassName={phaseBar(phase.color, place)}>
              <span className="@min-[24rem]:hidden">{counts}</span>
            </Meter>
          </div>
          <Button variant="quiet" onClick={() => onTickAll(!isAllDone)}>
            {isAllDone ? 'Uncheck All' : 'Check All'}
          </Button>
        </div>
      )}
      {isOpen && (
        <ul className="flex flex-col ps-2">
          {drawn.map((step) => (
            <li key={step.id}>
              <StepTile step={step} isDone={done.includes(step.id)} onTick={(isDone) => onTick(step.id, isDone)} />
            </li>
          ))}
          {more && <li>{more}</li>}
        </ul>
      )}
    </li>
  )
}

interface StepTileProps {
  step: ProgressStep
  isDone: boolean
  onTick(isDone: boolean): void
}

function StepTile({ step, isDone, onTick }: StepTileProps) {
  const { text, priority, optional, estimated_hours: hours } = step
  const facts = [priority, optional && 'optional', hours > 0 && `${hours}h`].filter(Boolean)
  return (
    <Tile
      variant="quiet"
      wrapTitle
      selected={isDone}
      icon={isDone ? <CircleCheckGlyph /> : <CircleGlyph />}
      iconTone={isDone ? 'success' : undefined}
      title={
        <span className={cn(isDone && 'line-through')}>
          <RichContentInline source={text} links="text" />
        </span>
      }
      line={facts.join(' · ')}
      onClick={() => onTick(!isDone)}
    />
  )
}
