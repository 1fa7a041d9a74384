/*
 * Offers the menu that sets how rows are grouped. The trigger sums up the current grouping, and
 * the content has a submenu for each level on offer plus one for the columns across the top. A
 * pick does not change anything in place: it yields a new question for onQuestionChange, and the
 * menus are derived again from the question that comes back. The same submenu component serves
 * levels and columns, with null standing for no choice.
 */
import { refsText } from '@quendal/data-table/rules/drill/answer-words'
import { dimensionLabel } from '@quendal/data-table/rules/drill/dimensions'
import { acrossChoices, levelChoices, withLevel } from '@quendal/data-table/rules/drill/group-choices'
import { levelsOf } from '@quendal/data-table/rules/drill/groups'
import type { DimensionRef, DrillDimension, DrillQuestion } from '@quendal/data-table/rules/drill/question'
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
} from '@quendal/design-system/dropdown-menu'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { ChevronDownGlyph, ListTreeGlyph } from '@quendal/icons/glyphs'

interface GroupMenuProps {
  dimensions: readonly DrillDimension[]
  question: DrillQuestion
  onQuestionChange(question: DrillQuestion): void
}

/**
 * Two levels and a column dimension read as the text of the levels followed by ' × ' and the
 * column's label. Without levels there is no summary, even if `across` is set, and the button
 * falls back to its own words.
 */
function summaryOf(dimensions: readonly DrillDimension[], question: DrillQuestion): string | undefined {
  const levels = levelsOf(question)
  if (levels.length === 0) return undefined
  const across = question.across ? ` × ${dimensionLabel(dimensions, question.across)}` : ''
  return refsText(dimensions, levels) + across
}

/** Chooses by what rows are grouped, level by level, and what stands across the top. */
export function GroupMenu(props: GroupMenuProps) {
  const summary = summaryOf(props.dimensions, props.question)
  return (
    <DeferredDropdownMenu>
      <DeferredDropdownMenuTrigger asChild>
        <Button
          variant="outline"
          data-orvek-table-group-by=""
          icon={<ListTreeGlyph />}
          iconEnd={<ChevronDownGlyph />}
          aria-label={`Group rows: ${summary ?? 'No groups'}`}
          title={summary}
          className="min-w-0"
        >
          <span className="min-w-0 max-w-56 truncate">{summary ?? 'Group'}</span>
        </Button>
      </DeferredDropdownMenuTrigger>
      <DeferredDropdownMenuContent align="start">
        <GroupItems {...props} />
      </DeferredDropdownMenuContent>
    </DeferredDropdownMenu>
  )
}

/**
 * The first level and those below it differ in wording alone: choosing none at the top means no
 * grouping, further down that the nesting ends.
 */
const NO_LEVELS = { title: 'Group by', noneLabel: 'No groups' }
const FURTHER_LEVEL = { title: 'Then by', noneLabel: 'Nothing more' }

/**
 * Levels are changed through withLevel, which is given the whole question, while `across` is
 * simply replaced. The column menu and 'Stop grouping' need at least one level; stopping clears
 * the levels and the columns together, so no column dimension is left without rows.
 */
function GroupItems({ dimensions, question, onQuestionChange }: GroupMenuProps) {
  const levels = levelsOf(question)
  // One more menu than there are levels, so that the next can be added, up to three: no levels
  // give 1 menu, one gives 2, and both two and three give 3.
  const offered = Math.min(3, levels.length + 1)
  return (
    <>
      <DropdownMenuLabel>Group by</DropdownMenuLabel>
      {Array.from({ length: offered }, (_, level) => (
        <LevelMenu
          // biome-ignore lint/suspicious/noArrayIndexKey: a level is its place.
          key={level}
          {...(level === 0 ? NO_LEVELS : FURTHER_LEVEL)}
          marker={String(level)}
          value={levels[level] ?? null}
          options={levelChoices(dimensions, question, level)}
          dimensions={dimensions}
          onPick={(ref) => onQuestionChange(withLevel(dimensions, question, level, ref))}
        />
      ))}
      {levels.length > 0 && (
        <>
          <DropdownMenuSeparator />
          <LevelMenu
            title="Across the top"
            noneLabel="No columns"
            marker="across"
            value={question.across ?? null}
            options={acrossChoices(dimensions, question)}
            dimensions={dimensions}
            onPick={(across) => onQuestionChange({ ...question, across })}
          />
          <DropdownMenuSeparator />
          <DropdownMenuItem onSelect={() => onQuestionChange({ ...question, by: [], across: null })}>
            Stop grouping
          </DropdownMenuItem>
        </>
      )}
    </>
  )
}

interface LevelMenuProps {
  title: string
  /**
   * Null shows noneLabel in the trigger and marks the entry for none as chosen.
   */
  value: DimensionRef | null
  options: readonly DimensionRef[]
  dimensions: readonly DrillDimension[]
  /**
   * Receives null when the entry for none is picked, not the text that stands for it inside the
   * radio group.
   */
  onPick(ref: DimensionRef | null): void
  /**
   * True unless told otherwise; false takes the entry for none out of the list.
   */
  allowNone?: boolean
  noneLabel?: string
  /** Tells the menus of the levels apart. */
  marker: string
}

/** No ref is an empty text. */
const NONE = ''

function LevelMenu(props: LevelMenuProps) {
  const { title, value, options, dimensions, onPick, allowNone = true, noneLabel = 'None', marker } = props
  return (
    <DropdownMenuSub>
      <DropdownMenuSubTrigger data-orvek-drill-level-menu={marker}>
        {title}
        <span className="ms-auto max-w-48 truncate ps-4 text-muted-foreground">
          {value === null ? noneLabel : dimensionLabel(dimensions, value)}
        </span>
      </DropdownMenuSubTrigger>
      <DropdownMenuSubContent>
        <DropdownMenuRadioGroup value={value ?? NONE} onValueChange={(ref) => onPick(ref === NONE ? null : ref)}>
          {allowNone && (
            <DropdownMenuRadioItem value={NONE} data-orvek-drill-option="">
              {noneLabel}
            </DropdownMenuRadioItem>
          )}
          {options.map((ref) => (
            <DropdownMenuRadioItem key={ref} value={ref} data-orvek-drill-option={ref}>
              {dimensionLabel(dimensions, ref)}
            </DropdownMenuRadioItem>
          ))}
        </DropdownMenuRadioGroup>
      </DropdownMenuSubContent>
    </DropdownMenuSub>
  )
}
