import { diffSequences, type EditStep } from './sequences'

/** `apart` marks what was too large to compare: its lines are shown as removed and added, and never paired. */
type LineEdit = EditStep & { apart?: true }

/** A stretch of both texts, by the index of its first lines and of those after its last. */
interface Stretch {
  oldStart: number
  oldEnd: number
  newStart: number
  newEnd: number
}

/**
 * The steps from the old lines to the new ones; none where the texts differ in too much to be compared.
 *
 * Only what lies between the common beginning and end goes into a table. Where that would be larger than `maxCells`,
 * the texts are first cut at lines that stand once on each side.
 */
export function editLines(
  oldKeys: readonly string[],
  newKeys: readonly string[],
  maxCells: number,
): LineEdit[] | undefined {
  const edits: LineEdit[] = []

  const keep = (oldStart: number, newStart: number, count: number) => {
    for (let k = 0; k < count; k++) edits.push({ type: 'unchanged', oldIndex: oldStart + k, newIndex: newStart + k })
  }

  /** Says whether the stretch was compared; if not, nothing has been added. */
  const compare = (whole: Stretch): boolean => {
    const { prefix, suffix, middle } = withoutCommonEnds(oldKeys, newKeys, whole)
    const olds = oldKeys.slice(middle.oldStart, middle.oldEnd)
    const news = newKeys.slice(middle.newStart, middle.newEnd)
    const fits = olds.length * news.length <= maxCells
    const anchors = fits ? [] : sharedOnce(olds, news)
    if (!fits && anchors.length === 0) return false

    keep(whole.oldStart, whole.newStart, prefix)
    if (fits) for (const step of diffSequences(olds, news)) edits.push(shifted(step, middle))
    else {
      let { oldStart, newStart } = middle
      for (const anchor of anchors) {
        const oldEnd = middle.oldStart + anchor.old
        const newEnd = middle.newStart + anchor.new
        compareOrSetApart({ oldStart, oldEnd, newStart, newEnd })
        keep(oldEnd, newEnd, 1)
        oldStart = oldEnd + 1
        newStart = newEnd + 1
      }
      compareOrSetApart({ ...middle, oldStart, newStart })
    }
    keep(middle.oldEnd, middle.newEnd, suffix)
    return true
  }

  const compareOrSetApart = (piece: Stretch) => {
    if (compare(piece)) return
    const { prefix, suffix, middle } = withoutCommonEnds(oldKeys, newKeys, piece)
    keep(piece.oldStart, piece.newStart, prefix)
    for (let o = middle.oldStart; o < middle.oldEnd; o++) edits.push({ type: 'removed', oldIndex: o, apart: true })
    for (let n = middle.newStart; n < middle.newEnd; n++) edits.push({ type: 'added', newIndex: n, apart: true })
    keep(middle.oldEnd, middle.newEnd, suffix)
  }

  const all = { oldStart: 0, oldEnd: oldKeys.length, newStart: 0, newEnd: newKeys.length }
  return compare(all) ? edits : undefined
}

function withoutCommonEnds(oldKeys: readonly string[], newKeys: readonly string[], stretch: Stretch) {
  let { oldStart, oldEnd, newStart, newEnd } = stretch
  while (oldStart < oldEnd && newStart < newEnd && oldKeys[oldStart] === newKeys[newStart]) {
    oldStart++
    newStart++
  }
  while (oldStart < oldEnd && newStart < newEnd && oldKeys[oldEnd - 1] === newKeys[newEnd - 1]) {
    oldEnd--
    newEnd--
  }
  const middle: Stretch = { oldStart, oldEnd, newStart, newEnd }
  return { prefix: oldStart - stretch.oldStart, suffix: stretch.oldEnd - oldEnd, middle }
}

function shifted(step: EditStep, { oldStart, newStart }: Stretch): EditStep {
  switch (step.type) {
    case 'unchanged':
      return { type: 'unchanged', oldIndex: step.oldIndex + oldStart, newIndex: step.newIndex + newStart }
    case 'removed':
      return { type: 'removed', oldIndex: step.oldIndex + oldStart }
    case 'added':
      return { type: 'added', newIndex: step.newIndex + newStart }
  }
}

interface Anchor {
  old: number
  new: number
}

/** The lines that stand once on each side: as many of them as follow each other in the same order on both. */
function sharedOnce(olds: readonly string[], news: readonly string[]): Anchor[] {
  const placesInNew = placesOfSingles(news)
  const shared: Anchor[] = []
  for (const [key, old] of placesOfSingles(olds)) {
    const place = placesInNew.get(key)
    if (old !== REPEATED && place !== undefined && place !== REPEATED) shared.push({ old, new: place })
  }
  return longestRising(shared)
}

const REPEATED = -1

/** Where each line stands, by its first place; `REPEATED` for those that stand more than once. */
function placesOfSingles(keys: readonly string[]): Map<string, number> {
  const places = new Map<string, number>()
  keys.forEach((key, index) => {
    places.set(key, places.has(key) ? REPEATED : index)
  })
  return places
}

/** The longest selection whose places in the new text rise; those in the old text do already. */
function longestRising(anchors: readonly Anchor[]): Anchor[] {
  /** For each length, the end of the selection of that length that ends first in the new text. */
  const ends: { anchor: Anchor; before?: Chain }[] = []
  for (const anchor of anchors) {
    let low = 0
    let high = ends.length
    while (low < high) {
      const middle = (low + high) >> 1
      if ((ends[middle]?.anchor.new ?? 0) < anchor.new) low = middle + 1
      else high = middle
    }
    ends[low] = { anchor, before: ends[low - 1] }
  }
  const chosen: Anchor[] = []
  for (let link: Chain | undefined = ends.at(-1); link; link = link.before) chosen.push(link.anchor)
  return chosen.reverse()
}

interface Chain {
  anchor: Anchor
  before?: Chain | undefined
}
