// Where the view of each type of artifact lies. Most belong to later packages, whose views draw rich content in turn, so
// they are loaded here and nowhere else. A type without a view yet has none here, and its blocks read as before.

import type { ComponentType } from 'react'
import type { ArtifactProps } from './data'
import type { ArtifactType } from './types/list'

type LoadArtifact = () => Promise<{ default: ComponentType<ArtifactProps> }>

/** A new view is the default export of its folder in `shared/artifacts`, and a line here. */
export const PACKAGE_RENDERER_LOADERS: Readonly<Record<ArtifactType, LoadArtifact | undefined>> = {
  flashcards: () => import('@quendal/artifacts/flashcards'),
  quiz: () => import('@quendal/artifacts/quiz'),
  presentation: undefined,
  timeline: undefined,
  research: undefined,
  resources: undefined,
  progress: undefined,
  troubleshooting: undefined,
  'decision-tree': undefined,
  comparison: undefined,
  diagram: () => import('@quendal/diagrams/diagram-artifact'),
  recipe: undefined,
  math_problem: undefined,
  mermaid: () => import('@quendal/diagrams/mermaid/artifact'),
  svg: undefined,
  chart: undefined,
  map: undefined,
  stats: undefined,
  diff: () => import('@quendal/artifacts/diff'),
  questionnaire: undefined,
  tasks: undefined,
  html: () => import('../html/html-artifact'),
  react: () => import('../code/react-artifact'),
  table: undefined,
  transcript: undefined,
  structured_info: undefined,
  tree: undefined,
  iframe: () => import('../html/iframe-artifact'),
  code: () => import('../code/code-artifact'),
  image: undefined,
  visual_map: undefined,
  markdown: undefined,
  kind_value: undefined,
}
