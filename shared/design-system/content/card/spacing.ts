// The scales that a card and its parts share.

export const PADDINGS = { none: 'p-0', xs: 'p-2', sm: 'p-3', snug: 'p-5', md: 'p-4', lg: 'p-6', xl: 'p-8' }
export const WIDE_PADDINGS = { md: 'sm:p-4', snug: 'sm:p-5', lg: 'sm:p-6', xl: 'sm:p-8', '3xl': 'sm:p-12' }
export const GAPS = { xs: 'gap-1', sm: 'gap-2', md: 'gap-3', lg: 'gap-4' }
export const STACKS = { xs: 'space-y-1', sm: 'space-y-2', md: 'space-y-3', lg: 'space-y-4', xl: 'space-y-6' }
export const TEXT_SIZES = { sm: 'text-sm', xs: 'text-xs' }
