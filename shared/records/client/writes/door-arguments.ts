import { fieldOf } from '@quendal/kit/unknown-value'
import type { DoorArguments } from '../../doors'

/** Turns each member that has a default into a door argument, named `p_<member>`. */
export function argumentsWithDefaults<Input extends object>(
  input: Input,
  defaults: { readonly [Name in keyof Input]-?: unknown },
): DoorArguments {
  return Object.fromEntries(
    Object.entries(defaults).map(([name, value]) => [`p_${name}`, fieldOf(input, name) ?? value]),
  )
}

/** Stands for the default of a member that must be given. When it is missing, the door caller's refusal names it. */
export const REQUIRED = undefined
