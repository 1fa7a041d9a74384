import { EmptyState } from '@quendal/design-system/empty-state'
import { ListChecksGlyph } from '@quendal/icons/glyphs'

export const NoTasksFace = () => <EmptyState compact align="start" icon={<ListChecksGlyph />} title="No tasks" />
