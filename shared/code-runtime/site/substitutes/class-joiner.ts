/*
 * Offers the design system's `cn` as `clsx`, by name and as default.
 */
import { cn } from '@quendal/design-system/cn'

export { cn as clsx, cn as default }
