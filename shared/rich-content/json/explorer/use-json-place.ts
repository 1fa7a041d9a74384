import { useMemo, useState } from 'react'
import { JsonNode, nodeAtKeys } from '../panes/tree/node'
import { JsonDocument } from '../viewer/document'
import type { JsonPathBookmark } from '../viewer/host'
import { deepestLabelledList, listLabelKeys, valueAboveRow } from './key-labels'
import { ALL, accessPathText, hasKeys, itemOfKey, keyOfSegment, valueAtPath } from './paths'
import { segmentsOfBookmark, valueAtBookmark } from './saved-paths'

const AT_TOP: readonly string[] = [ALL]

/** A level below the last one can be chosen from as soon as there is one. */
function withNextRow(root: unknown, keys: readonly string[]): readonly string[] {
  if (keys.length === 0) return AT_TOP
  const isOpen = keys.at(-1) !== ALL && hasKeys(valueAtPath(root, keys))
  return isOpen ? [...keys, ALL] : keys
}

/** The place's own text. It is taken from the whole one, and so keeps its digits and the order of members. */
function placeInDocument(document: JsonDocument, keys: readonly string[]): JsonDocument {
  const steps = keys.filter((key) => key !== ALL).map((key) => itemOfKey(key) ?? key)
  if (steps.length === 0) return document
  const node = nodeAtKeys(new JsonNode(document.json, 0), steps)
  return node ? new JsonDocument(node.source) : JsonDocument.ofValue(null)
}

interface Place {
  /** The key of each row. */
  readonly keys: readonly string[]
  /** What a saved path led to. It may lie inside a text, where no key leads. */
  readonly jumpedTo?: { readonly value: unknown }
}

/** The place in a JSON value to which a person has gone, and the fields by which its lists are told apart. */
export function useJsonPlace(document: JsonDocument) {
  const root = document.value
  const [{ keys, jumpedTo }, setPlace] = useState<Place>({ keys: AT_TOP })
  /** By the row that lists the items. */
  const [labelKeys, setLabelKeys] = useState<Readonly<Record<number, string>>>({})

  // Another value is walked from its top.
  const [walked, setWalked] = useState(document)
  if (walked !== document) {
    setWalked(document)
    setPlace({ keys: AT_TOP })
    setLabelKeys({})
  }

  const goTo = (next: readonly string[], jump?: Place['jumpedTo']) =>
    setPlace({ keys: withNextRow(root, next), jumpedTo: jump })
  const labelKeyOf = (row: number): string | undefined => {
    const key = labelKeys[row]
    return key !== undefined && listLabelKeys(valueAboveRow(root, keys, row)).includes(key) ? key : undefined
  }
  const labelled = deepestLabelledList(root, keys)
  return {
    path: accessPathText(keys),
    keys,
    rows: keys.map((chosen, row) => ({
      value: valueAboveRow(root, keys, row),
      chosen,
      labelKey: labelKeyOf(row),
      choose: (key: string) => goTo([...keys.slice(0, row), key]),
    })),
    /** Nothing where no list of items with fields is in sight. */
    listBy: labelled && {
      labels: labelled.labels,
      value: labelKeyOf(labelled.row),
      /** Without a key the items show their numbers again. */
      choose(key: string): void {
        const { [labelled.row]: _old, ...others } = labelKeys
        setLabelKeys(key === '' ? others : { ...others, [labelled.row]: key })
      },
    },
    document: useMemo(
      () => (jumpedTo ? JsonDocument.ofValue(jumpedTo.value) : placeInDocument(document, keys)),
      [document, keys, jumpedTo],
    ),
    reset: () => setPlace({ keys: AT_TOP }),
    jumpTo(bookmark: JsonPathBookmark): void {
      const value = valueAtBookmark(root, bookmark)
      const next = segmentsOfBookmark(bookmark).map(keyOfSegment)
      if (value !== undefined) goTo(next, valueAtPath(root, next) === value ? undefined : { value })
    },
  }
}

export type JsonPlace = ReturnType<typeof useJsonPlace>
