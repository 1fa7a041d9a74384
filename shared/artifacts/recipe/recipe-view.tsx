import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import {
  ChefHatGlyph,
  CircleAlertGlyph,
  CircleCheckGlyph,
  CopyGlyph,
  ExternalLinkGlyph,
  ShoppingCartGlyph,
} from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { useKindFullScreen } from '@quendal/rich-content/blocks/full-screen/state'
import { BlockOverflowMenu } from '@quendal/rich-content/blocks/menu/overflow-menu'
import { useCanvasFit } from '@quendal/rich-content/canvas'
import { useRef } from 'react'
import { canvasRow, useGuideCanvas } from '../guide/canvas'
import { GuideFrame, GuideHeading, GuideTitle } from '../guide/frame'
import { pdfRow } from '../guide/pdf'
import type { ArtifactPlace } from '../guide/place'
import { tasksImportRow, useTasksImport } from '../guide/tasks-import'
import { withTick } from '../guide/ticks'
import type { KeptState } from '../kept-state'
import { useSavePdf } from '../save-pdf'
import { scaleYield } from './amounts'
import { Ingredients } from './ingredients'
import { Instructions } from './instructions'
import { QuickStats } from './quick-stats'
import { buildShoppingList, type CookingRecipe, type RecipeState, recipeProgress } from './recipe-data'

interface RecipeViewerProps {
  recipe: CookingRecipe
  source: string
  place: ArtifactPlace
  kept: KeptState<RecipeState>
}

export function RecipeViewer({ recipe, source, place, kept }: RecipeViewerProps) {
  const { title, description, yields, ingredients, instructions, notes, more } = recipe
  const { checkedIngredients, completedSteps, servingMultiplier } = kept.state
  const { gathered, completed, percent } = recipeProgress(recipe, kept.state)
  const startAgain = () => kept.change(() => ({ checkedIngredients: [], completedSteps: [] }))

  const printed = useRef<HTMLDivElement>(null)
  const isNarrow = useCanvasFit() === 'narrow'
  const isFullScreen = useKindFullScreen().active
  const canvas = useGuideCanvas(place, { blockType: 'recipe', title, data: recipe })
  const pdf = useSavePdf({ view: 'RecipeViewer', title, fallback: 'recipe' })
  const toTasks = useTasksImport({
    source: { kind: 'tasks', title, data: buildShoppingList(title, ingredients, checkedIngredients) },
  })
  return (
    <GuideFrame
      frame="cooking_recipe"
      title={title}
      saveError={kept.saveError}
      hidesHeader={isFullScreen}
      actions={
        <BlockOverflowMenu
          title="Recipe actions"
          items={[
            pdfRow({ saving: pdf.saving, onSave: () => pdf.savePdf(printed.current) }),
            tasksImportRow(toTasks, { label: 'Shopping list to tasks', icon: ShoppingCartGlyph }),
            canvasRow(canvas, ExternalLinkGlyph),
            {
              key: 'copy',
              label: 'Copy source',
              icon: CopyGlyph,
              hidden: source.trim() === '',
              showToast: false,
              action: () => copyWithNotice(source.trim(), 'Copied recipe source'),
            },
          ]}
        />
      }
    >
      <div ref={printed} className="@container flex min-w-0 flex-col gap-4">
        {isFullScreen && (
          <h2 className="flex items-center gap-2 text-title-2">
            <ChefHatGlyph className="size-6 shrink-0" />
            <span className="line-clamp-2">
              <GuideTitle title={title} />
            </span>
          </h2>
        )}
        {description && <p className="text-callout">{description}</p>}
        {yields && (
          <p className="truncate text-callout text-muted-foreground">{scaleYield(yields, servingMultiplier)}</p>
        )}
        <QuickStats recipe={recipe} percent={percent} />
        <div className={cn('grid min-w-0 gap-6', !isNarrow && '@min-[550px]:grid-cols-2')}>
          <Ingredients
            {...{ ingredients, gathered }}
            checked={checkedIngredients}
            servings={servingMultiplier}
            onTick={(item, isTicked) =>
              kept.change((now) => ({ checkedIngredients: withTick(now.checkedIngredients, item, isTicked) }))
            }
            onServings={(servings) => kept.change(() => ({ servingMultiplier: servings }))}
          />
          <Instructions
            steps={instructions}
            done={completedSteps}
            completed={completed}
            onTick={(step, isDone) =>
              kept.change((now) => ({ completedSteps: withTick(now.completedSteps, step, isDone) }))
            }
            onReset={startAgain}
          />
        </div>
        {notes && (
          <div className="flex flex-col gap-1">
            <GuideHeading icon={<CircleAlertGlyph />}>Pro Tips</GuideHeading>
            <p className="whitespace-pre-line text-callout">{notes}</p>
          </div>
        )}
        {more && <p className="whitespace-pre-line text-callout text-muted-foreground">{more}</p>}
        {percent === 100 && (
          <p className="flex items-center gap-2 font-medium">
            <CircleCheckGlyph className="size-5 text-success-ink" />
            <span>Recipe complete</span>
            <Button variant="quiet" onClick={startAgain}>
              Start again
            </Button>
          </p>
        )}
      </div>
      {toTasks.dialog}
    </GuideFrame>
  )
}
