/*
 * Turns a stored filter layer, an operator with one or two typed values, into a yes-or-no test for
 * cells. isLayerComplete reads the operator table to tell whether enough was typed. layerTest
 * doesn't ask it, so leaving out incomplete layers is up to the caller. It prepares the typed
 * value in folded, worded and numeric form, and returns the one comparison that the operator
 * names.
 */
import { cellText } from '@quendal/design-system/rows/cell-text'
import { byWord, ofWord } from '@quendal/kit/any-case'
import { foldAccents } from '@quendal/kit/fold-accents'
import { readTypedNumber } from '@quendal/records-ui/typed-values'
import { searchWords } from './cell-texts'
import type { FilterLayer, LayerOperator } from './filter-layer'
import type { ValueTest } from './match-column'
import { readWholeNumber } from './read-number'

interface OperatorRule {
  /** As it stands between the field and the value. */
  readonly label: string
  readonly needs: 'nothing' | 'text' | 'number' | 'two numbers'
}

/**
 * The Record type demands an entry for each LayerOperator, so a new operator doesn't type-check
 * until it has one here and a test in layerTest.
 */
export const OPERATOR_RULES: Readonly<Record<LayerOperator, OperatorRule>> = {
  contains: { label: 'contains', needs: 'text' },
  not_contains: { label: "doesn't contain", needs: 'text' },
  equals: { label: 'is', needs: 'text' },
  not_equals: { label: 'is not', needs: 'text' },
  starts_with: { label: 'starts with', needs: 'text' },
  ends_with: { label: 'ends with', needs: 'text' },
  word: { label: 'has the word', needs: 'text' },
  not_word: { label: "doesn't have the word", needs: 'text' },
  is_empty: { label: 'is empty', needs: 'nothing' },
  is_not_empty: { label: 'is not empty', needs: 'nothing' },
  greater_than: { label: 'is more than', needs: 'number' },
  greater_or_equal: { label: 'is at least', needs: 'number' },
  less_than: { label: 'is less than', needs: 'number' },
  less_or_equal: { label: 'is at most', needs: 'number' },
  between: { label: 'is between', needs: 'two numbers' },
}

/** Layers are stored, and read on other computers, so their numbers are in English. */
export const layerNumber = (text: string): number | undefined => readTypedNumber(text, { locale: 'en-US' })

/** Only complete layers narrow anything. */
export function isLayerComplete({ operator, value, valueTo = '' }: FilterLayer): boolean {
  const isNumber = (text: string) => layerNumber(text) !== undefined
  switch (OPERATOR_RULES[operator].needs) {
    case 'nothing':
      return true
    case 'text':
      return value.trim() !== ''
    case 'number':
      return isNumber(value)
    case 'two numbers':
      // The two ends aren't compared: 9 to 3 is complete, although no number lies between them.
      return isNumber(value) && isNumber(valueTo)
  }
}

const layerText = (cell: unknown) => cellText(cell).trim().toLowerCase()

/** As a search compares it. */
const foldedText = (cell: unknown) => foldAccents(cellText(cell)).trim()

/** A list equals each value that it holds. */
function equalsTest(value: string): ValueTest {
  const named = byWord([[value, true]])
  const isNamed = (cell: unknown) => ofWord(named, cellText(cell).trim()) ?? false
  // The whole text of the cell is tried first, then each item of a list, so "red" equals a cell
  // that lists red and blue.
  return (cell) => isNamed(cell) || (Array.isArray(cell) && cell.some(isNamed))
}

/** The words with blanks around them, so that one text holds the other only in whole words. */
const wordsOf = (text: string) => ` ${searchWords(text).join(' ')} `

/** An empty cell counts as 0. */
const numberOf = (cell: unknown) => (layerText(cell) === '' ? 0 : (readWholeNumber(layerText(cell)) ?? Number.NaN))

/**
 * Comparing with NaN is false either way, so a bound that can't be read matches no cell.
 */
const boundOf = (typed: string) => (typed === '' ? 0 : (layerNumber(typed) ?? Number.NaN))

/** The test of a layer, readied once for many cells. */
export function layerTest(layer: FilterLayer): ValueTest {
  const [value, valueTo] = [layerText(layer.value), layerText(layer.valueTo)]
  const [least, most] = [boundOf(value), boundOf(valueTo)]
  const sought = foldedText(layer.value)
  const [words, equals] = [wordsOf(sought), equalsTest(layer.value.trim())]
  const tests: Readonly<Record<LayerOperator, ValueTest>> = {
    contains: (cell) => foldedText(cell).includes(sought),
    not_contains: (cell) => !foldedText(cell).includes(sought),
    equals,
    not_equals: (cell) => !equals(cell),
    starts_with: (cell) => foldedText(cell).startsWith(sought),
    ends_with: (cell) => foldedText(cell).endsWith(sought),
    // With "art" sought, " modern art " holds " art " but " party " doesn't. Several words must
    // follow each other in the order typed.
    word: (cell) => wordsOf(foldedText(cell)).includes(words),
    not_word: (cell) => !wordsOf(foldedText(cell)).includes(words),
    is_empty: (cell) => layerText(cell) === '',
    is_not_empty: (cell) => layerText(cell) !== '',
    // A cell whose text can't be read as a number is NaN and fails all the number tests, while an
    // empty one takes part as 0 and so passes "less than 5".
    greater_than: (cell) => numberOf(cell) > least,
    greater_or_equal: (cell) => numberOf(cell) >= least,
    less_than: (cell) => numberOf(cell) < least,
    less_or_equal: (cell) => numberOf(cell) <= least,
    between: (cell) => numberOf(cell) >= least && numberOf(cell) <= most,
  }
  // hasOwn keeps out inherited names such as "toString". An operator without a test matches no
  // cell.
  return Object.hasOwn(tests, layer.operator) ? tests[layer.operator] : () => false
}

/**
 * Readies the layer anew on each call, so for many cells keep the result of layerTest instead.
 */
export const layerMatches = (value: unknown, layer: FilterLayer): boolean => layerTest(layer)(value)
