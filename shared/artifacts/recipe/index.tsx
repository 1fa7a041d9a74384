/*
 * Draws a recipe together with the state kept for it: the recipe is read again only when one of
 * its sources changes, `MissingGuide` stands in while none can be read, and a loader waits for the
 * kept state.
 */
import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useMemo } from 'react'
import { arrivedValue } from '../arrived-value'
import { MissingGuide } from '../guide/frame'
import { placeOf, writtenSource } from '../guide/place'
import { useKeptState } from '../kept-state'
import { readRecipe, readRecipeState } from './recipe-data'
import { RecipeViewer } from './recipe-view'

export default function RecipeArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive } = props
  const recipe = useMemo(
    () => readRecipe(arrivedValue({ serverData, data, raw, isStreamActive })),
    [serverData, data, raw, isStreamActive],
  )
  // Called before the returns below, as hooks must run in the same order at each draw.
  const kept = useKeptState(readRecipeState, { title: recipe?.title, data: recipe })
  if (!recipe) return <MissingGuide {...props} canvasType="recipe" />
  if (!kept.ready) return <OrvekMiniLoader />
  return <RecipeViewer {...{ recipe, kept }} place={placeOf(props)} source={writtenSource(props)} />
}
