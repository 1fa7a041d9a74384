/*
 * Turns the text of a failure into a verdict when it came from an AI provider or model, and into
 * null otherwise. Colour codes, placeholders, addresses and file names go first, then phrases that
 * name an AI product merely as a place. What is left must name a model or a provider before the
 * words about plans and limits are looked at; with neither, the verdict is generic.
 */
import { anyOf, wordList } from '../../texts/text-patterns'
import { maskedForScan, withoutColourCodes } from './scan-text'
import { FALLBACK_JOB_SENTENCE, LIMIT_SENTENCE, PLAN_SENTENCE } from './sentences'

export interface ProviderVerdict {
  readonly kind: 'plan' | 'limit' | 'generic'
  readonly sentence: string
}

/** An AI product named as a place that a person knows, not as the thing that failed. */
const PRODUCTS_AS_PLACES = new RegExp(
  String.raw`\b${anyOf([
    /Claude\.ai/,
    /Claude\s+(?:code|desktop|accounts?|plans?|subscriptions?|sign-?ins?|log-?ins?|cloud)/,
    /Claude['’]s\s+(?:last saved reading|keychain)/,
    /(?:that|this|each|your|the)\s+Claude\s+windows?/,
    /Chat ?GPT\s+(?:export|import|conversations?|history|archive|data|accounts?|plans?|subscriptions?|sign-?ins?)/,
    /(?:from|into|to)\s+Chat ?GPT/,
  ])}\b`,
  'gi',
)

const MODEL_FAMILIES = wordList(`
  gpt chatgpt o[1-9] claude gemini gemma imagen veo lyria grok llama mixtral mistral magistral codestral pixtral
  ministral deepseek qwen qwq kimi moonshot command dall-e whisper tts sora flux sdxl stable-diffusion eleven
  text-embedding sonar jamba glm seedream seedance kling hailuo minimax ideogram recraft hunyuan`)

/** A model only when what follows the family holds a version: "command-line" is none. */
const FAMILY_WORDS = new RegExp(String.raw`\b${anyOf(MODEL_FAMILIES)}[-_.]([\w.:-]+)`, 'gi')
/**
 * Finds names that the digit test in `namesModel` would miss: "o3-mini" leaves the rest "mini",
 * which holds no digit.
 */
const MODEL_WITHOUT_VERSION = /\bo[1-9]-(?:mini|pro|preview|deep-research)\b|\bmodels\/\w/i

/**
 * Names that are also ordinary words count only in company: "Together" before "AI", "Replicate"
 * before "API" or ".com".
 */
const PROVIDER = new RegExp(
  String.raw`\b${anyOf([
    /(?:Azure ?)?Open ?AI|Anthropic|Claude|Gemini|(?:Chat)?GPT|x\.?AI|Grok|Groq|Cerebras|Mistral(?:AI)?/,
    /Deep ?Seek|Eleven ?Labs|Open ?Router|Bedrock|Vertex ?AI|Google ?(?:AI|Gen ?AI|Generative\w*)/,
    /generativelanguage|Cohere|Moonshot|Fastino|(?:Together|fal|Fireworks)[ .]AI|Replicate(?: ?API|\.com)/,
    /Hugging ?Face|Perplexity ?API|Dash ?Scope/,
  ])}\b`,
  'i',
)

const PLAN_WORDS = [
  /paid plan|free[ _]tier[ _]model[ _]refused|upgrade (?:your |to a )?plan/i,
  /not (?:available|included) (?:on|in) (?:the |your )?free|requires? a (?:pro|higher) plan/i,
]

const LIMIT_WORDS = [
  /usage[ _]limit[ _]reached|\busage limit\b/i,
  /out of points|points? (?:budget|balance) (?:is )?(?:spent|used up|exhausted)/i,
]

/** What to say of a failure that came from an AI provider or model; null for any other text. */
export function providerErrorSentence(text: string | null | undefined): ProviderVerdict | null {
  if (!text) return null
  // "Could not import from ChatGPT" loses "from ChatGPT" here, names no provider any more and ends
  // as null.
  const scanned = maskedForScan(withoutColourCodes(text)).replace(PRODUCTS_AS_PLACES, ' ')
  if (!namesModel(scanned) && !PROVIDER.test(scanned)) return null
  // Plan words win over limit words: "OpenAI: usage limit reached, upgrade your plan" fits both
  // lists and becomes a plan verdict.
  if (PLAN_WORDS.some((words) => words.test(scanned))) return { kind: 'plan', sentence: PLAN_SENTENCE }
  if (LIMIT_WORDS.some((words) => words.test(scanned))) return { kind: 'limit', sentence: LIMIT_SENTENCE }
  return { kind: 'generic', sentence: FALLBACK_JOB_SENTENCE }
}

function namesModel(text: string): boolean {
  // Looks at each family word in turn, so that a "command-line" without a digit does not hide a
  // later "gpt-4".
  return MODEL_WITHOUT_VERSION.test(text) || [...text.matchAll(FAMILY_WORDS)].some(([, rest = '']) => /\d/.test(rest))
}
