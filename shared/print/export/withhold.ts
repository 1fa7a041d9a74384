/*
 * Finds the places that rules withhold and removes them from a JSON value. The value is walked
 * from the top with a growing pointer, and a place is withheld when its pointer is in the set. The
 * walk stops there, so one omission stands for all that lies below it.
 */
import { isExactNumber } from '@quendal/rich-content/json-text/format'
import { checkPointer, pointerStep } from './json-pointer'
import type { TransferOmission, TransferRule } from './payload'
import type { TransferJson } from './transfer-json'

export type Omissions = TransferOmission[]

/** The places that the rules withhold from the payload or from each row. */
export function withheldPaths(rules: readonly TransferRule[], target: TransferRule['target']): string[] {
  // Checks the pointers of all rules, also of those for the other target, so a malformed one never
  // goes unnoticed.
  const paths = rules.map((rule) => ({ ...rule, path: checkPointer(rule.path) }))
  return paths
    .filter((rule) => rule.target === target && !(rule.exportable && rule.classification === 'ordinary'))
    .map(({ path }) => path)
}

/** The value without those places, each of which is noted; nothing when it is withheld whole. */
export function withhold(
  value: TransferJson,
  paths: ReadonlySet<string>,
  omissions: Omissions,
  pointer = '',
): TransferJson | undefined {
  if (paths.size === 0) return value
  if (paths.has(pointer)) {
    omissions.push({ path: pointer, reason: 'excluded' })
    return undefined
  }
  if (typeof value !== 'object' || value === null || isExactNumber(value)) return value
  const kept = (member: TransferJson, segment: string | number) =>
    withhold(member, paths, omissions, pointer + pointerStep(segment))
  // Pointers use the positions in the given list, and the gaps are closed only afterwards.
  if (Array.isArray(value)) return value.map(kept).filter((item) => item !== undefined)
  const members = Object.entries(value).map(([key, member]) => [key, kept(member, key)] as const)
  return Object.fromEntries(members.filter(([, member]) => member !== undefined)) as TransferJson
}
