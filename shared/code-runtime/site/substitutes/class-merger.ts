import { cn } from '@quendal/design-system/cn'

export { cn as twJoin, cn as twMerge }

/** The page has one merger, which knows the design system's own classes. */
export const extendTailwindMerge = () => cn
export const createTailwindMerge = () => cn
