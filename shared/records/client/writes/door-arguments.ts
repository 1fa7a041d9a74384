import { fieldOf } from '@quendal/kit/unknown-value'
import type { DoorArguments } from '../../doors'

/** For doors that take the caller's own words: each named member as `p_<name>`, else its default. */
export function argumentsWithDefaults<Input extends object>(
  input: Input,
  defaults: { readonly [Name in keyof Input]-?: unknown },
): DoorArguments {
  return Object.fromEntries(
    Object.entries(defaults).map(([name, value]) => [`p_${name}`, fieldOf(input, name) ?? value]),
  )
}

/** The default of a member that must be given. Left out, the door caller names it. */
export const REQUIRED = undefined
