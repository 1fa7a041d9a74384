/*
 * Compares the design system's tooltips with plain title texts. One provider surrounds all three
 * examples. The first goes through sides, variants and a longer text for reading, the second
 * stacks buttons closely to show where a tip lands, and the third sets titles on a truncated span
 * and on icon buttons. The many switch changes the last example only.
 */
import { Button } from '@quendal/design-system/control-button'
import {
  AdvancedTooltip,
  SimpleTooltip,
  Tooltip,
  TooltipContent,
  TooltipProvider,
  TooltipTrigger,
} from '@quendal/design-system/tooltip'
import { CopyGlyph, PencilGlyph, RefreshCwGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { Example } from '../../example'
import { numbersTo, SIDES } from '../../overlay-samples'
import { useSwitches } from '../../switches'

export const title = 'Tooltips'

/**
 * Object.entries turns the map into pairs of label and glyph in the order written here. The column
 * of tips reads only the label, while the icon buttons use both.
 */
const TOOLS = Object.entries({
  Rename: PencilGlyph,
  Duplicate: CopyGlyph,
  Refresh: RefreshCwGlyph,
  Delete: Trash2Glyph,
})

/**
 * Long enough to be cut off in the span of width w-40 below, so its title has something to add. A
 * short text there would show in full and miss the point of the example.
 */
const LONG_NAME = 'Quarterly report for the board, second draft with comments'

export default function Tips() {
  const { many } = useSwitches()
  // In the last example every number yields one button per tool, so the label alone would repeat
  // as a key. Label and number are joined instead: Rename with number 1 becomes Rename1. The
  // argument rises from 1 to 125 when many is on.
  return (
    <TooltipProvider>
      <Example
        title="Sides and variants"
        note="They open on a resting mouse and on the keyboard's focus, never under a finger."
      >
        {SIDES.map((side) => (
          <AdvancedTooltip key={side} side={side} text={`Asked for ${side}`}>
            <Button>{`Side ${side}`}</Button>
          </AdvancedTooltip>
        ))}
        {['error', 'warning', 'success'].map((variant) => (
          <AdvancedTooltip key={variant} variant={variant} text={`Last run: ${variant}`}>
            <Button>{`Variant ${variant}`}</Button>
          </AdvancedTooltip>
        ))}
        <Tooltip>
          <TooltipTrigger asChild>
            <Button>Reading</Button>
          </TooltipTrigger>
          <TooltipContent reading scroll>
            {'Kept on this computer.\nChanges are sent as soon as the network is back, in the order you made them.'}
          </TooltipContent>
        </Tooltip>
      </Example>
      <Example title="Beside a column" note="A tip covers no neighbour." className="w-fit flex-col items-stretch gap-1">
        {TOOLS.map(([label]) => (
          <SimpleTooltip key={label} text={`${label} this project`}>
            <Button>{label}</Button>
          </SimpleTooltip>
        ))}
      </Example>
      <Example title="Plain titles" note="A text that shows in full gets no tip.">
        <span className="w-40 truncate" title={LONG_NAME}>
          {LONG_NAME}
        </span>
        {numbersTo(many ? 125 : 1).flatMap((number) =>
          TOOLS.map(([label, Glyph]) => <Button key={label + number} variant="quiet" title={label} icon={<Glyph />} />),
        )}
      </Example>
    </TooltipProvider>
  )
}
