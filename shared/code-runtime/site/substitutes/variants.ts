import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import { textOf } from '@quendal/kit/unknown-value'
import type { ClassValue } from 'clsx'

type VariantProps = Readonly<Record<string, unknown>>

interface VariantOptions {
  readonly variants?: Readonly<Record<string, Readonly<Record<string, ClassValue>>>>
  readonly defaultVariants?: VariantProps
  /** Conditions on the chosen values, with the `class` or `className` that they add. */
  readonly compoundVariants?: readonly VariantProps[]
}

const keyOf = (value: unknown) => (value == null ? '' : textOf(value))

/** Makes the function that answers the classes of a component for its properties. */
export function variantClasses(base?: ClassValue, options: VariantOptions = {}) {
  const { variants = {}, defaultVariants = {}, compoundVariants = [] } = options
  return (props: VariantProps | null = {}): string => {
    const given = Object.entries(props ?? {}).filter(([, value]) => value !== undefined)
    const chosen = { ...defaultVariants, ...Object.fromEntries(given) }
    const ofGroups = Object.entries(variants).map(([group, classes]) => ownValue(classes, keyOf(chosen[group])))
    const holds = ([name, wanted]: readonly [string, unknown]) =>
      Array.isArray(wanted) ? wanted.includes(chosen[name]) : wanted === chosen[name]
    const ofCompounds = compoundVariants.flatMap(({ class: added, className, ...conditions }) =>
      Object.entries(conditions).every(holds) ? [added, className] : [],
    )
    return cn(base, ofGroups, ofCompounds as ClassValue[], props?.class as ClassValue, props?.className as ClassValue)
  }
}

export { cn as cx, variantClasses as cva, variantClasses as default }
