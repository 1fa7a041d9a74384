/*
 * Checks that an unknown value has the fields of a diagram's server data before the code treats it
 * as such.
 */
import { isRecord } from '@quendal/kit/unknown-value'

interface MermaidServerData {
  readonly source: string
  readonly title?: string | null
  readonly diagramType?: string
  readonly isValid?: boolean | null
  readonly diagnostics?: readonly string[]
}

const isText = (value: unknown): value is string => typeof value === 'string'

const FIELDS: Readonly<Record<string, (value: unknown) => boolean>> = {
  title: (value) => value === null || isText(value),
  diagramType: isText,
  isValid: (value) => value === null || typeof value === 'boolean',
  diagnostics: (value) => Array.isArray(value) && value.every(isText),
}

/**
 * Only `source` is required. Other known fields may be absent, but one wrong field, such as a
 * number among the diagnostics, refuses the whole value.
 */
export const isMermaidServerData = (value: unknown): value is MermaidServerData =>
  isRecord(value) &&
  isText(value.source) &&
  Object.entries(FIELDS).every(([name, isSound]) => value[name] === undefined || isSound(value[name]))
