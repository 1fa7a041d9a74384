import { actorStamp } from '@quendal/records'
import { RecordsProvider, type RecordsProviderConfig } from '@quendal/records-ui/reads'
import type { ComponentType } from 'react'

/** Whose records the parts show. */
export interface RecordsPage {
  readonly dataSource: RecordsProviderConfig['dataSource']
  readonly userId: string
  readonly organizationId: string | null
}

type Parts = Readonly<Record<string, ComponentType<never>>>

/**
 * Parts that show records, for code of applets. Each reads as the viewer by itself, so the code gets what a person has
 * picked and nothing else of what they may read.
 */
export function recordParts<Given extends Parts>(
  parts: Given,
  { dataSource, userId, organizationId }: RecordsPage,
): Given {
  const config = { dataSource, organizationId, actor: actorStamp(userId) }
  const drawnAsViewer = (Part: ComponentType<object>) => (props: object) => (
    <RecordsProvider config={config}>
      <Part {...props} />
    </RecordsProvider>
  )
  return Object.fromEntries(
    Object.entries(parts).map(([name, Part]) => [name, drawnAsViewer(Part as ComponentType<object>)]),
  ) as unknown as Given
}
