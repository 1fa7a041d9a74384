import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { type ArtifactProps, resolveStreamingArtifactData } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { parseWholeObjects } from '../guide/fenced-json'
import { MissingGuide } from '../guide/frame'
import { placeOf, writtenSource } from '../guide/place'
import { useKeptState } from '../kept-state'
import { parseDecisionTree } from './decision-tree-data'
import { DecisionTreeBlock } from './decision-tree-view'
import { readWalkState } from './walk'

/** A text that isn't JSON is handed on as it is: `parseDecisionTree` then says that it can't be read. */
const parseText = (text: string): unknown => parseWholeObjects(text) ?? text

/** Questions that lead a person to what they should do. */
export default function DecisionTreeArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const decisionTree = useMemo(() => {
    const source = resolveStreamingArtifactData({ serverData, data, raw, isStreamActive }, parseText)
    return source === undefined ? undefined : parseDecisionTree(source)
  }, [serverData, data, raw, isStreamActive])
  const kept = useKeptState(readWalkState, { title: decisionTree?.title, data: decisionTree })
  if (!decisionTree) return <MissingGuide {...props} canvasType="decision-tree" />
  if (!kept.ready) return <OrvekMiniLoader />
  return <DecisionTreeBlock {...{ decisionTree, kept }} place={placeOf(props)} source={writtenSource(props)} />
}
