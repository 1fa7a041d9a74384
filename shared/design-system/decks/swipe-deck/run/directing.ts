// Answers by a direction, and by a value on the card's scale.
import { answerRecordOf } from '@quendal/design-system/deck-rules/answers'
import { answerForValue, bandAt, bandOf, degreeAnswer, degreeText } from '@quendal/design-system/deck-rules/degrees'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { AnswerDetail } from '@quendal/design-system/deck-rules/records'
import type { AnswerHow } from './answer-needs'
import type { RunAnswering } from './answering'
import type { RunBoxes } from './boxes'
import { directionMeans } from './direction-means'
import type { RunDrafts } from './drafts'
import type { SharedRun } from './shared-run'
import type { RunSigns } from './signs'
import type { RunTurning } from './turning'
import type { RunWalking } from './walking'

interface Around {
  readonly signs: RunSigns
  readonly drafts: RunDrafts
  readonly boxes: RunBoxes
  readonly turning: RunTurning
  readonly walking: RunWalking
  readonly answering: RunAnswering
}

export function runDirecting({ latest }: SharedRun, around: Around) {
  const { signs, drafts, boxes, turning, walking, answering } = around

  // Builds an answer from the scale and hands it to answering.answer. Either a value or a band may
  // be given; without a card or its scale nothing happens.
  function answerValue(
    value: number | undefined,
    direction: Direction | null,
    how: AnswerHow,
    givenBand?: number,
  ): void {
    const { item, grades: degree, rules } = latest.current
    if (!item || !degree) return
    // A given band wins over the one found from the value. With neither, the detail gets no band.
    const band = givenBand ?? (value === undefined ? undefined : bandAt(degree, value))
    // The drafted value and band are dropped before the new ones go in, else an answer by band
    // alone would still carry an earlier value.
    const { degree: _, band: __, ...others } = drafts.detailsOf(item.id) ?? {}
    const detail: AnswerDetail = {
      ...others,
      ...(value !== undefined && { degree: value }),
      ...(band !== undefined && { band }),
    }
    const bandRecord = bandOf(degree, band)
    const named = answerRecordOf(rules, item, bandRecord?.answer)
    // The answer named by the band is used if the rules or the card know it, else the scale's own.
    const own = named ?? degreeAnswer(degree)
    // A band's own word says more than the answer behind it.
    const label =
      bandRecord?.label ??
      (named || value === undefined
        ? [own.label, degreeText(degree, detail)].filter(Boolean).join(' ')
        : answerForValue(degree, value).label)
    // Only label and tone are replaced; the id stays that of the answer behind it.
    const scaled = { ...own, label, tone: bandRecord?.tone ?? own.tone }
    // throughDegree makes keptDetail keep the value and band even when a band led to an answer
    // other than the scale's own.
    answering.answer(scaled, direction, { ...how, throughDegree: true }, detail)
  }

  // directionMeans decides and this carries it out, so the choice itself can be tested without a
  // deck.
  function answerDirection(direction: Direction, how: AnswerHow): void {
    const { item, props, state, mustTurn, grades } = latest.current
    if (!item) return
    const { looksThrough } = state
    const meaning = directionMeans(direction, how, {
      item,
      mustTurn,
      grades,
      looksThrough,
      study: props.study === true,
    })
    switch (meaning.means) {
      case 'nothing':
        signs.putBack()
        return
      case 'a-step':
        walking.step(meaning.by)
        return
      case 'a-turn':
        signs.putBack()
        if (meaning.turns) turning.turn()
        else signs.hint(props.labels.turnFirst)
        return
      case 'a-value':
        answerValue(meaning.value, direction, how)
        return
      case 'an-answer':
        // The draft goes along whole; keptDetail later drops its value and band if the answer is
        // not from the scale.
        answering.answer(meaning.answer, direction, how, drafts.detailsOf(item.id))
        return
      case 'more-answers':
        signs.putBack()
        boxes.openChooser()
        return
      default:
        // Fails to compile when a new meaning is added without a case here.
        meaning satisfies never
    }
  }

  return { answerValue, answerDirection }
}
