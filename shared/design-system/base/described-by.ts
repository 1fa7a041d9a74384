import { sharedContext } from '@quendal/kit/shared-context'

/** The id of what tells controls of the same name apart, such as the title of the row in which each of them stands. */
export const DescribedByContext = sharedContext<string | undefined>('@quendal/design-system:described-by', undefined)
