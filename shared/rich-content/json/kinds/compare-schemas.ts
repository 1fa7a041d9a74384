/*
 * Compares two schemas by their flat field outlines, matched by JSON pointer. Fields of the first
 * schema come first in the result, then those that only the registered one has; equal fields give
 * no line.
 */
import { outlineSchema, type SchemaFieldRow } from '../schema'

type Schema = Parameters<typeof outlineSchema>[0]

/** "#/properties/a/properties/b" reads "a.b". */
const pathOf = (pointer: string) => pointer.replace(/^#/, '').replaceAll('/properties/', '.').replace(/^\./, '') || '#'

/**
 * References are resolved so that a field behind a `$ref` is compared too. The root, at depth 0,
 * is left out.
 */
const rowsOf = (schema: Schema): Map<string, SchemaFieldRow> =>
  new Map(
    outlineSchema(schema, undefined, { resolveRefs: true })
      .filter(({ depth }) => depth > 0)
      .map((row) => [row.pointer, row]),
  )

const needOf = ({ required }: SchemaFieldRow) => (required ? 'required' : 'optional')

function differenceOf(row: SchemaFieldRow, other: SchemaFieldRow | undefined): string | undefined {
  if (!other) return 'only in this schema'
  // Only the first difference is told: a field that differs in type and in need gets the line
  // about its type.
  if (row.typeLabel !== other.typeLabel) return `${row.typeLabel} here, ${other.typeLabel} registered`
  return row.required === other.required ? undefined : `${needOf(row)} here, ${needOf(other)} registered`
}

/** Says field by field in what a schema differs from the registered one. */
export function compareKindSchemas(here: Schema, registered: Schema): string[] {
  const [own, others] = [rowsOf(here), rowsOf(registered)]
  // An empty list lets `flatMap` drop a field without a difference.
  const line = (pointer: string, words: string | undefined) => (words ? [`${pathOf(pointer)}  ${words}`] : [])
  return [
    ...[...own].flatMap(([pointer, row]) => line(pointer, differenceOf(row, others.get(pointer)))),
    ...[...others.keys()].flatMap((pointer) => line(pointer, own.has(pointer) ? undefined : 'missing here')),
  ]
}
