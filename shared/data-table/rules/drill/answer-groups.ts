// Answers a question from the rows at hand.
import type { DrillAnswerRow, DrillAnswers } from './drill-state'
import { groupingSetKey, groupingSets, groupValue, nodeKey } from './groups'
import { type CountedRows, measurePlaces, type Places } from './measures'
import { compareGroups, groupPlaces, type PlacedGroup } from './placed-groups'
import type { DimensionRef, DrillQuestion, GroupValue } from './question'
import { type DrillModel, type RowValues, readRows } from './row-values'
import { momentsOfWindow, placesInScope, priorTime } from './scope'

/**
 * Used where neither the question nor the model sets a limit.
 */
const MOST_GROUPS = 100

/** All that the sets of one question share. */
interface Asked extends CountedRows {
  readonly question: DrillQuestion
  readonly model: DrillModel<never>
  /** The same for the time before, where the question compares. */
  readonly prior: CountedRows | undefined
}

/**
 * Finds once the rows that the sets share. `prior` stays undefined unless the question compares
 * and both a time range and a window dimension exist, since otherwise there is no time before to
 * measure.
 */
function ask(values: RowValues, question: DrillQuestion, model: DrillModel<never>, now?: number): Asked {
  const { windowDimension } = model
  const range = momentsOfWindow(question, values.zone, now)
  const places = placesInScope(values, question, { windowDimension, range })
  const asked = { values, question, model, places }
  if (!question.compare || !range || windowDimension === undefined) return { ...asked, prior: undefined }
  const before = priorTime(range, question.compare, values)
  // Filters on a time, such as a month that somebody went into, so find the same time before.
  const moved = values.movedBy(before.shift)
  // These places were found in the moved values and must be measured with them, so the two travel
  // together in `prior`.
  const priorPlaces = placesInScope(moved, question, { windowDimension, range: before.range })
  return { ...asked, prior: { values: moved, places: priorPlaces } }
}

function sortedGroups(
  { values, places, question, model }: Asked,
  refs: readonly DimensionRef[],
): readonly PlacedGroup[] {
  const { sort, show } = question
  // Without a sort key, the first shown measure supplies the sizes, or the row count where none is
  // shown. A model measure named count wins over the plain row count, and a key that is neither
  // gives null sizes.
  const key = sort?.key ?? show[0] ?? 'count'
  const isMeasured = model.measures.some((measure) => measure.key === key)
  const sizeOf = ({ places: own }: PlacedGroup) =>
    isMeasured ? measurePlaces(values, own, [key], model.measures).measures[key] : key === 'count' ? own.length : null
  const groups = refs.length === 0 ? [] : groupPlaces(values, places, refs)
  // Sizes are worked out once per group, as the comparison can ask for the same one many times
  // during the sort.
  const sizes = new Map(groups.map((group) => [group, sizeOf(group) ?? null]))
  return [...groups].sort(compareGroups(sort, refs, (group) => sizes.get(group) ?? null))
}

/** Makes the rows of one list. */
function rowMaker({ values, prior, question, model }: Asked) {
  const measure = (counted: RowValues, places: Places) => measurePlaces(counted, places, question.show, model.measures)
  return (
    kind: DrillAnswerRow['kind'],
    places: Places,
    priorPlaces: Places,
    distinct: number,
    groups: DrillAnswerRow['groups'] = {},
  ): DrillAnswerRow => ({
    kind,
    groups,
    ...measure(values, places),
    row_count: places.length,
    distinct_groups: distinct,
    ...(prior && { prior_measures: measure(prior.values, priorPlaces).measures }),
  })
}

const keyOfValues = (values: readonly GroupValue[]) => values.reduce<string>(nodeKey, '')
/**
 * Outermost groups have no values before their own, so they share one key and count as siblings.
 */
const parentKey = ({ values }: PlacedGroup) => keyOfValues(values.slice(0, -1))

interface SetAnswer {
  readonly groups: readonly DrillAnswerRow[]
  /** The groups past the limit. */
  other(): DrillAnswerRow | undefined
  total(): DrillAnswerRow
}

function answerSet(asked: Asked, refs: readonly DimensionRef[], isShown?: (group: PlacedGroup) => boolean): SetAnswer {
  const { question, model, places, prior } = asked
  const sorted = sortedGroups(asked, refs)
  // Brings the limit to a whole number of at least 1: 2.9 becomes 2, while 0, -3 and NaN become 1.
  const limit = Math.max(1, Math.floor(question.limit ?? model.limit ?? MOST_GROUPS) || 1)
  // A given `isShown` replaces the limit entirely.
  const shown = new Set(isShown ? sorted.filter(isShown) : sorted.slice(0, limit))
  const before = prior && refs.length > 0 ? groupPlaces(prior.values, prior.places, refs) : []
  const priorPlaces = new Map(before.map((group) => [group.key, group.places]))
  // A group with no rows in the time before gets an empty list, so its row is still made and
  // measured over nothing.
  const priorOf = ({ key }: PlacedGroup) => priorPlaces.get(key) ?? []
  const row = rowMaker(asked)
  // Below the outermost level, people count the groups within one group.
  const siblings = Map.groupBy(sorted, parentKey)
  // Sibling counts come from the sorted groups before the limit: 150 outermost groups under a
  // limit of 100 give 100 rows that say 150 distinct groups.
  return {
    groups: [...shown].map((group) =>
      row(
        'group',
        group.places,
        priorOf(group),
        siblings.get(parentKey(group))?.length ?? 0,
        Object.fromEntries(refs.map((ref, at) => [ref, group.values[at] ?? null])),
      ),
    ),
    other() {
      const rest = sorted.filter((group) => !shown.has(group))
      const restPlaces = rest.flatMap((group) => group.places)
      return rest.length > 0 ? row('other', restPlaces, rest.flatMap(priorOf), sorted.length) : undefined
    },
    // Taken from the places in scope rather than from the groups, so the limit doesn't change it.
    total: () => row('total', places, prior?.places ?? [], sorted.length),
  }
}

/** One list of groups: those of `question.by`, then the rest of them taken together, then the total. */
export function answerGroupingSet<Row>(
  rows: readonly Row[],
  question: DrillQuestion,
  model: DrillModel<Row>,
  now?: number,
): readonly DrillAnswerRow[] {
  const { groups, other, total } = answerSet(ask(readRows(rows, model), question, model, now), question.by)
  // `other` gives undefined when the limit leaves nothing out, and is dropped from the list here.
  return [...groups, other(), total()].filter((row) => row !== undefined)
}

/** All lists that the question needs, by the keys of their sets. */
export function answerQuestion(
  values: RowValues,
  question: DrillQuestion,
  model: DrillModel<never>,
  now?: number,
): DrillAnswers {
  const asked = ask(values, question, model, now)
  // Keys of the groups shown in the sets answered so far. A pivoted set looks up the set without
  // its last reference, so that one must come earlier in `groupingSets`; otherwise the limit
  // applies instead.
  const shownIn = new Map<string, ReadonlySet<string>>()
  const answers = groupingSets(question).map(({ key, refs }) => {
    if (refs.length === 0) return [key, [answerSet(asked, refs).total()]] as const
    const isPivoted = refs.length > 1 && refs.at(-1) === question.across
    const shown = isPivoted ? shownIn.get(groupingSetKey(refs.slice(0, -1))) : undefined
    // Each group that is shown needs its value in every column, however many that makes.
    const isShown = shown && ((group: PlacedGroup) => shown.has(parentKey(group)))
    const { groups } = answerSet(asked, refs, isShown)
    // Built the same way as `parentKey`, over the same order of references, or the lookup for a
    // pivoted set would find no match.
    shownIn.set(key, new Set(groups.map((row) => keyOfValues(refs.map((ref) => groupValue(row.groups, ref))))))
    return [key, groups] as const
  })
  return Object.fromEntries(answers)
}
