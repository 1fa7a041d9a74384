import { actorStamp } from '@quendal/records'
import { RecordsProvider, type RecordsProviderConfig } from '@quendal/records-ui/reads'
import { HomeContext } from '@quendal/rich-content/contexts/home'
import { type ComponentType, use } from 'react'

/** Whose records the parts show. */
export interface RecordsPage {
  readonly dataSource: RecordsProviderConfig['dataSource']
  readonly userId: string
}

type Parts = Readonly<Record<string, ComponentType<never>>>

/**
 * Parts that show records of the applet's own organization, for its code. Each reads as the viewer by itself. The code shares
 * the page with what they draw, so they have nothing of the viewer's other organizations, where its author may not belong.
 */
export function recordParts<Given extends Parts>(parts: Given, { dataSource, userId }: RecordsPage): Given {
  const actor = actorStamp(userId)
  const drawnAsViewer = (Part: ComponentType<object>) =>
    function AtHome(props: object) {
      const organizationId = use(HomeContext) ?? null
      return (
        <RecordsProvider config={{ dataSource, organizationId, actor }}>
          <Part {...props} />
        </RecordsProvider>
      )
    }
  return Object.fromEntries(
    Object.entries(parts).map(([name, Part]) => [name, drawnAsViewer(Part as ComponentType<object>)]),
  ) as unknown as Given
}
