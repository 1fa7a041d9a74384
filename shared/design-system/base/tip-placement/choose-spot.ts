/*
 * Picks the final spot by going from strict to lenient: it lays out the scene, lists candidates,
 * then runs searches joined by ??, so their order is the policy. Spots with a margin come first,
 * touching ones next, then wider searches around whatever blocks the way. The last resort always
 * yields a spot, which is why the result also says whether it covers a target. Coordinates stay
 * fractional until the very end.
 */
import { isVertical, leastBy, type Spot } from './boxes'
import { candidateSpots, spotsAlongPointerRow } from './candidates'
import { COVER_MARGIN_PX, EXTENDED_REACH_PX, layOut, TIE_PX, type TipLayout, type TipScene } from './layout'
import {
  nudgeSideTipVertically,
  searchAroundBlockers,
  slideAcross,
  slideAlongAnchor,
  slideOutward,
  stepTipPastTargets,
} from './searches'

/** A side tip farther from the pointer than this is worth a search for something nearer. */
const FAR_SIDE_TIP_PX = 80

/** The best spot for the scene; each later way is tried only when the ones before it found none. */
export function chooseSpot(scene: TipScene): Spot & { readonly covers: boolean } {
  const layout = layOut(scene)
  const candidates = candidateSpots(layout)
  const { askedAndFitting } = layout
  const nudges = Boolean(layout.runs.column) && layout.sideTipsAllowed
  const tightMargin = askedAndFitting ? COVER_MARGIN_PX : 0
  // Iterator helpers are lazy, so the search stops at the first candidate that gives a spot;
  // mapping the array itself would run it for all of them.
  const firstFind = (search: (spot: Spot) => Spot | undefined) => candidates.values().map(search).find(Boolean)

  const free =
    (askedAndFitting ? undefined : (roomySpot(layout, candidates) ?? tightSpot(layout, candidates))) ??
    searchAroundBlockers(layout, candidates, 0) ??
    firstFind((spot) =>
      isVertical(spot.side) ? undefined : slideAcross(layout, spot, tightMargin, EXTENDED_REACH_PX),
    ) ??
    (nudges ? firstFind((spot) => nudgeSideTipVertically(layout, spot, COVER_MARGIN_PX)) : undefined)

  const spot = free ?? lastResort(layout, candidates)
  // A found spot is never tested again. The last resort is, since it was only moved onto the
  // screen.
  const covers = !free && layout.covered(spot, nudges ? COVER_MARGIN_PX : tightMargin) !== undefined
  return { side: spot.side, left: Math.round(spot.left), top: Math.round(spot.top), covers }
}

/**
 * Each direction adds at most one spot. Sliding outward is tried only on a tall trigger with a
 * pointer.
 */
function slidesOf(layout: TipLayout, spot: Spot, margin: number): Spot[] {
  return [
    slideAlongAnchor(layout, spot, margin),
    slideAcross(layout, spot, margin),
    layout.pointerRow === undefined ? undefined : slideOutward(layout, spot, margin),
  ].filter((find) => find !== undefined)
}

/** A spot that keeps its margin from every target. */
function roomySpot(layout: TipLayout, candidates: readonly Spot[]): Spot | undefined {
  const { distance, pointer, columnMode } = layout
  const isFree = (spot: Spot) => !layout.covered(spot, COVER_MARGIN_PX)
  const nearestOf = (spots: readonly Spot[]) => Math.min(...spots.map(distance))

  // Kept in the candidates' order, a blocked one's replacements in its place.
  const freeCandidates = candidates.filter(isFree)
  // With no free candidate this is Infinity, so with a pointer every blocked one is worth sliding,
  // and the scan along the pointer's row passes its distance thresholds.
  const nearestCandidate = nearestOf(freeCandidates)
  const free: Spot[] = []
  for (const spot of candidates) {
    // With a pointer, a blocked candidate must be over 24 px nearer than the best free one: if
    // that is 60 px away, under 36. Otherwise, or beside a column, sliding goes on only until
    // something is free.
    const worthSliding =
      pointer && !columnMode ? distance(spot) < nearestCandidate - TIE_PX : freeCandidates.length + free.length === 0
    if (freeCandidates.includes(spot)) free.push(spot)
    else if (worthSliding) free.push(...slidesOf(layout, spot, COVER_MARGIN_PX))
  }
  free.push(...spotsAlongPointerRow(layout, nearestOf(free)).filter(isFree))

  const nearest = nearestOf(free)
  // Still in order of preference, so the first of the nearly equal spots settles the side. On that
  // side, one that hits nothing at all wins over it.
  const near = free.filter((spot) => distance(spot) <= nearest + TIE_PX)
  const [first] = near
  if (!first) return undefined
  const winner = near.find((spot) => spot.side === first.side && !layout.isHit(spot)) ?? first

  if (isVertical(winner.side) || distance(winner) <= FAR_SIDE_TIP_PX || layout.runs.row) return winner
  // Only a gain of more than 24 px replaces a far side tip: one at 100 px gives way to a find
  // under 76.
  const around = searchAroundBlockers(layout, candidates, COVER_MARGIN_PX)
  return around && distance(around) < distance(winner) - TIE_PX ? around : winner
}

/** A spot that touches its neighbours without covering them. */
function tightSpot(layout: TipLayout, candidates: readonly Spot[]): Spot | undefined {
  const touching = candidates.filter((spot) => !layout.covered(spot, 0))
  const moved = (spot: Spot) => slidesOf(layout, spot, 0).concat(stepTipPastTargets(layout, spot) ?? [])
  // Blocked candidates are moved only when none fits as it is. Beside a column all distances are
  // 0, so the first one wins.
  return leastBy(touching.length > 0 ? touching : candidates.flatMap(moved), layout.distance)
}

function lastResort(layout: TipLayout, candidates: readonly Spot[]): Spot {
  const { pointerDistance, order, base, fits } = layout
  // Uses the real pointer distance, which counts even beside a column. With no candidates this is
  // Infinity, and the base spot of the first fitting side is taken, or of the first side in order.
  const nearest = Math.min(...candidates.map(pointerDistance))
  const spot =
    candidates.find((candidate) => layout.askedAndFitting || pointerDistance(candidate) <= nearest + TIE_PX) ??
    base[order.find((side) => fits[side]) ?? order[0] ?? layout.side]
  return { side: spot.side, left: layout.leftOnScreen(spot.left), top: layout.topOnScreen(spot.top) }
}
