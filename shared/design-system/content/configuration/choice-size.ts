/** For a choice that stands in a configuration row. */
export const CONFIGURATION_CHOICE_SIZE = 'h-[34px] min-h-[34px] rounded-lg px-2.5 text-[11.5px] font-medium'
