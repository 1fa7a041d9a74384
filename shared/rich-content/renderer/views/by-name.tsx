import { formatText } from '@quendal/kit/format'
import { globalSlot } from '@quendal/kit/global-slot'
import { ownValue } from '@quendal/kit/own-value'
import type { ArtifactTypeDef } from '@quendal/rich-content/artifacts/types'
import { CodeBlockWithContextAttach } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { loadingPlaceholderForSlug } from '@quendal/rich-content/kinds/loading'
import type { ComponentType, ReactElement } from 'react'
import { lazyFamilyComponent } from '../../blocks/families'
import { type BlockViewName, type BlockViewProps, VIEWS_OF_FAMILIES } from '../view-props'

type Views = { readonly [Name in BlockViewName]?: ComponentType<BlockViewProps[Name]> }

const OF_FAMILIES = Object.entries(VIEWS_OF_FAMILIES).flatMap(([family, names]) =>
  names.map((name) => [name, lazyFamilyComponent(family, name)] as const),
)

/** Each comes with its family, once it is first drawn. */
const PACKAGE_VIEWS: Views = {
  ...Object.fromEntries(OF_FAMILIES),
  CodeBlock: CodeBlockWithContextAttach,
  MermaidBlock: lazyFamilyComponent<BlockViewProps['MermaidBlock']>('mermaid', 'default', ({ content, ...place }) => (
    <CodeBlockWithContextAttach code={content} language="mermaid" allowEdit={false} {...messageOf(place)} />
  )),
}

function messageOf({ conversationId, messageId }: { conversationId?: string; messageId?: string }) {
  return { conversationId, messageId }
}

interface HostViews {
  readonly blocks: { [Name in BlockViewName]?: ComponentType<BlockViewProps[Name]> }
  readonly loading: Record<string, ComponentType>
}

/** Where an embedding puts views of its own, by the names above. */
export const blockComponentSlot = () =>
  globalSlot('quendal.rich-content.block-components', (): HostViews => ({ blocks: {}, loading: {} }))

/** Whether an embedding has a view under the name. */
export const hasHostView = (name: BlockViewName): boolean => ownValue(blockComponentSlot().blocks, name) !== undefined

/** Looked up each time, since a host may bring its view late. Nothing when there is none. */
export function drawView<Name extends BlockViewName>(name: Name, props: BlockViewProps[Name]): ReactElement | null {
  const View = (ownValue(blockComponentSlot().blocks, name) ?? PACKAGE_VIEWS[name]) as
    | ComponentType<BlockViewProps[Name]>
    | undefined
  return View ? <View {...props} /> : null
}

const DiagramLoading = lazyFamilyComponent('diagramLoading', 'default')

export function drawDiagramLoading(): ReactElement {
  const Loading = ownValue(blockComponentSlot().loading, 'DiagramLoading') ?? DiagramLoading
  return <Loading />
}

/** As in `DecisionTreeLoading`. */
const loadingNameOf = (canvasType: string) =>
  `${formatText(canvasType, { textCase: 'title' }).replaceAll(' ', '')}Loading`

/** What stands in the place of an artifact while its text arrives; nothing for one that draws that text already. */
export function drawArtifactLoading({ canvasType, placeholder, drawsEarly }: ArtifactTypeDef): ReactElement | null {
  if (!placeholder || drawsEarly) return null
  if (canvasType === 'diagram') return drawDiagramLoading()
  const Loading =
    ownValue(blockComponentSlot().loading, loadingNameOf(canvasType)) ?? loadingPlaceholderForSlug(placeholder)
  return <Loading />
}
