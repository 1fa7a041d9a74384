/*
 * Draws the switches and number fields for the three automatic ways to shrink a value: shortening
 * long strings, slicing arrays and limiting depth. The components hold no state: they read
 * `tool.settings` and send each change to `tool.set`, and the counts beside the first two come
 * from `tool.automatic`. `inToolbar` picks between a wordy layout and a short one whose words
 * carry tooltips. `ShrinkToolbar` puts all three in one bar in the short form.
 */
import { LayersGlyph, ListGlyph, ZapGlyph } from '@quendal/icons/glyphs'
import { SubbarDivider } from '../viewer/bars'
import { SettingStepper, ToolButton, WithWords } from './controls'
import { DEFAULT_ARRAY_KEEP, DEFAULT_AUTO_THRESHOLD, DEFAULT_TRUNCATION } from './rules'
import type { ShrinkSettings } from './shrink-state'
import type { Shrinker } from './use-shrinker'

interface ControlsProps {
  tool: Shrinker
  /** In one bar, where words are short and a number that is changed switches its mode on. */
  inToolbar?: boolean
}

/**
 * The most that either end of a shortened text may keep; it bounds the lead and the tail
 * separately.
 */
const LONGEST_KEPT = 500
/**
 * Stands in for the depth while there is no source. The switch takes one off, so the limit then
 * starts at 3.
 */
const DEPTH_WITHOUT_VALUE = 4

/**
 * The switch and the numbers are separate settings, so turning the mode off keeps the lengths for
 * the next time.
 */
export function AutoTruncateControls({ tool, inToolbar = false }: ControlsProps) {
  const { autoTruncate, autoThreshold, leadChars, tailChars } = tool.settings
  // Used by the three number fields. In the toolbar `{ leadChars: 20 }` becomes `{ leadChars: 20,
  // autoTruncate: true }`; elsewhere the number changes alone. Spreading `false` adds nothing.
  const set = (values: Partial<ShrinkSettings>) => tool.set({ ...values, ...(inToolbar && { autoTruncate: true }) })
  // Shown only while the mode is on and at least one string was shortened.
  const count = tool.automatic.truncations.size
  // The threshold starts at 1, but lead and tail may be 0, which keeps nothing at that end. An
  // emptied field has a default to fall back on, the threshold from its own constant and the two
  // ends from `DEFAULT_TRUNCATION`.
  return (
    <>
      <ToolButton
        icon={<ZapGlyph />}
        active={autoTruncate}
        title={autoTruncate ? 'Disable auto-truncate' : 'Enable auto-truncate'}
        onClick={() => tool.set({ autoTruncate: !autoTruncate })}
      >
        Auto
      </ToolButton>
      <WithWords>
        {!inToolbar && <span className="px-1">{'strings >'}</span>}
        <SettingStepper
          aria-label="Auto-truncate length"
          value={autoThreshold}
          min={1}
          max={10_000}
          fallback={DEFAULT_AUTO_THRESHOLD}
          onChange={(threshold) => set({ autoThreshold: threshold })}
        />
        <span className="px-1" title={inToolbar ? 'Shorten text longer than this many characters' : undefined}>
          chars
        </span>
      </WithWords>
      {!inToolbar && <SubbarDivider />}
      <WithWords>
        <span className="px-1" title={inToolbar ? 'Characters kept at the start of a shortened text' : undefined}>
          lead
        </span>
        <SettingStepper
          aria-label="Characters kept at the start"
          value={leadChars}
          min={0}
          max={LONGEST_KEPT}
          fallback={DEFAULT_TRUNCATION.leadChars}
          onChange={(lead) => set({ leadChars: lead })}
        />
      </WithWords>
      <WithWords>
        <span className="px-1" title={inToolbar ? 'Characters kept at the end of a shortened text' : undefined}>
          tail
        </span>
        <SettingStepper
          aria-label="Characters kept at the end"
          value={tailChars}
          min={0}
          max={LONGEST_KEPT}
          fallback={DEFAULT_TRUNCATION.tailChars}
          onChange={(tail) => set({ tailChars: tail })}
        />
      </WithWords>
      {autoTruncate && count > 0 && (
        <span className="px-1 text-primary-ink">{inToolbar ? `${count}×` : `${count} affected`}</span>
      )}
    </>
  )
}

/**
 * Built like the string controls, but with a single number, so the rule that a change in the
 * toolbar switches the mode on stands in its `onChange`. At least one item is kept.
 */
export function AutoSliceControls({ tool, inToolbar = false }: ControlsProps) {
  const { autoArrays, arrayKeepN } = tool.settings
  const count = tool.automatic.slices.size
  return (
    <>
      <ToolButton
        icon={<ListGlyph />}
        active={autoArrays}
        title={autoArrays ? 'Disable auto-slice' : 'Enable auto-slice arrays'}
        onClick={() => tool.set({ autoArrays: !autoArrays })}
      >
        Arrays
      </ToolButton>
      <WithWords>
        {!inToolbar && <span className="px-1">keep</span>}
        <SettingStepper
          aria-label="List items kept"
          value={arrayKeepN}
          min={1}
          max={1000}
          fallback={DEFAULT_ARRAY_KEEP}
          onChange={(keep) => tool.set({ arrayKeepN: keep, ...(inToolbar && { autoArrays: true }) })}
        />
        <span className="px-1" title={inToolbar ? 'List items kept; the rest are dropped' : undefined}>
          items
        </span>
      </WithWords>
      {autoArrays && count > 0 && (
        <span className="px-1 text-primary-ink">{inToolbar ? `${count}×` : `${count} sliced`}</span>
      )}
    </>
  )
}

/**
 * There is no flag for this mode: a `maxDepth` of `undefined` is the off state. Switching it off
 * therefore forgets the number, unlike in the other two modes.
 */
export function DepthControls({ tool, inToolbar = false }: ControlsProps) {
  const { maxDepth } = tool.settings
  // `undefined` while the tool has no source; the level count is then left out.
  const depth = tool.source?.document.json.depth
  const isLimited = maxDepth !== undefined
  // Switching on starts one level short of the value's own depth, so the limit bites at once: a
  // depth of 6 gives 5. `Math.max` keeps a flat value at 1, as a depth of 1 would otherwise give
  // 0. The number field is there only while a limit is set, so it has no need to switch the mode
  // on.
  return (
    <>
      <ToolButton
        icon={<LayersGlyph />}
        active={isLimited}
        title={isLimited ? 'Remove depth limit' : 'Enable max depth'}
        onClick={() => tool.set({ maxDepth: isLimited ? undefined : Math.max(1, (depth ?? DEPTH_WITHOUT_VALUE) - 1) })}
      >
        Depth
      </ToolButton>
      {depth !== undefined && <span className="px-1">{`${depth}lvl`}</span>}
      {isLimited ? (
        <WithWords>
          {!inToolbar && <span className="px-1">limit</span>}
          <SettingStepper
            aria-label="Depth limit"
            value={maxDepth}
            min={1}
            max={50}
            fallback={3}
            onChange={(limit) => tool.set({ maxDepth: Math.max(1, limit) })}
          />
          <span className="px-1">{inToolbar ? 'deep' : 'collapsed'}</span>
        </WithWords>
      ) : (
        !inToolbar && <span className="px-1">{depth === undefined ? 'unlimited' : 'no limit'}</span>
      )}
    </>
  )
}

/** All of them in the tool's own bar. */
export const ShrinkToolbar = ({ tool }: { tool: Shrinker }) => (
  <>
    <AutoTruncateControls tool={tool} inToolbar />
    <SubbarDivider />
    <AutoSliceControls tool={tool} inToolbar />
    <SubbarDivider />
    <DepthControls tool={tool} inToolbar />
  </>
)
