/*
 * Draws the row of buttons that switches a JSON card between its views. The three availability
 * flags are turned into a list of options, and each option becomes a button. An option with a
 * reason is shown disabled with that reason as its tooltip. The chosen view is held by the parent,
 * which gets the new one through `onChange`.
 */
import { IconButton } from '@quendal/design-system/icon-button'
import { TooltipProvider } from '@quendal/design-system/tooltip'
import { BracesGlyph, CodeXmlGlyph, CompassGlyph, type Glyph, ListTreeGlyph, Rows3Glyph } from '@quendal/icons/glyphs'

export type JsonCardView = 'code' | 'schema' | 'tree' | 'table' | 'explorer'

interface Availability {
  /** The text is whole and valid. */
  readonly inspectAvailable: boolean
  /**
   * Looked at only once the text is valid, since the reason for invalid text goes first.
   */
  readonly tabularAvailable: boolean
  readonly schemaAvailable: boolean
}

interface ViewOption {
  readonly id: JsonCardView
  readonly label: string
  readonly Icon: Glyph
  readonly tip: string
  /** Why it can't be chosen now. */
  readonly reason?: string
}

const WAITS = 'Available when the JSON is valid'

/**
 * For valid text that isn't tabular, `waits` is undefined and only the table gets a reason. For
 * invalid text the tree, the table and the path explorer all say `WAITS`.
 */
function viewOptions({ inspectAvailable, tabularAvailable, schemaAvailable }: Availability): ViewOption[] {
  const waits = inspectAvailable ? undefined : WAITS
  const noTable = tabularAvailable ? undefined : 'Table view available when JSON is an array of objects'
  const schema: ViewOption = {
    id: 'schema',
    label: 'Schema',
    Icon: BracesGlyph,
    tip: 'Schema: fields, checks, providers',
  }
  // The order here is the order of the buttons. Code has no reason and so can be chosen at any
  // time; the schema is left out altogether when there is none, rather than disabled.
  return [
    { id: 'code', label: 'Code', Icon: CodeXmlGlyph, tip: 'Code' },
    ...(schemaAvailable ? [schema] : []),
    { id: 'tree', label: 'Tree', Icon: ListTreeGlyph, tip: 'Tree', reason: waits },
    { id: 'table', label: 'Table', Icon: Rows3Glyph, tip: 'Table', reason: waits ?? noTable },
    { id: 'explorer', label: 'Path', Icon: CompassGlyph, tip: 'Path explorer', reason: waits },
  ]
}

interface JsonViewSwitchProps extends Availability {
  mode: JsonCardView
  onChange(view: JsonCardView): void
}

export const JsonViewSwitch = ({ mode, onChange, ...available }: JsonViewSwitchProps) => (
  <TooltipProvider>
    <span className="flex flex-wrap items-center gap-0.5">
      {viewOptions(available).map(({ id, label, Icon, tip, reason }) => (
        <IconButton
          key={id}
          icon={Icon}
          tooltip={reason ?? tip}
          aria-label={`${label} view`}
          title={reason ?? tip}
          pressed={id === mode}
          disabled={reason !== undefined}
          placement="cell-glyph"
          onClick={() => onChange(id)}
        />
      ))}
    </span>
  </TooltipProvider>
)
