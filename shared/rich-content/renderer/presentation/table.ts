/*
 * Holds what is known in advance of how blocks are presented. For a block with a kind, `kindEntry`
 * gives a partial entry, which `blockPresentation` spreads over `KIND_DEFAULT` and under whatever
 * the kind itself declares. A block without a kind goes through `fixedTypeEntry` instead, which
 * finds the artifact definition for its type and hands back that definition's presentation without
 * the default beneath it.
 */
import { ownValue } from '@quendal/kit/own-value'
import { ARTIFACT_TYPE_DEFS, type ArtifactTypeDef } from '@quendal/rich-content/artifacts/types/list'
import type { BlockMenuOptions } from '@quendal/rich-content/contexts/block-menu-options'

/** Takes effect before anything is known of a kind, and for those that aren't listed below. */
export const KIND_DEFAULT: BlockMenuOptions = { title_fallback: 'type_label', full_screen: true, menu_rows: null }

/**
 * An entry names just the members that differ from `KIND_DEFAULT`, since the others show through
 * the spread. `chart` sets its rows and so keeps the `type_label` title and full screen, while
 * `map` ends as `type_label`, false and []. Rows left out here mean the default's null, which is
 * not the same as an empty list.
 */
const KINDS: Readonly<Record<string, Partial<BlockMenuOptions>>> = {
  chart: { menu_rows: ['fullscreen', 'copy'] },
  map: { full_screen: false, menu_rows: [] },
  node_outcome: { title_fallback: 'none', full_screen: false, menu_rows: [] },
  run_result: { title_fallback: 'none', full_screen: false, menu_rows: [] },
  stats: { full_screen: false, menu_rows: [] },
  task_list: { full_screen: false, menu_rows: [] },
}

/** Their views have their own buttons for all three rows. */
const KINDS_WITH_OWN_BUTTONS = new Set(
  `ad_creative agent_factory_contract agent_factory_instructions agent_factory_proof_review agent_factory_tool_choice
    agent_result ai_answer applet_build_result asset_grading case_disclosure
    cendrel_checkup_finding cendrel_result cms_html_page_result cms_page_build code_block
    contact content_fingerprint cooking_recipe data_table diagram_spec
    discussion_result enrichment_verification entity_card episode_title_options event
    faq_item flashcard_set generated_audio generated_image_set generated_video_set
    geo_coordinates image_result ingested_sources intake_photo_grouping item_vision_extraction
    job_result job_search_results keyword_classification_batch_v1 keyword_relationship_research keyword_serp_intent_analysis_v1
    lesson_script_set link_buckets listing_draft local_place lot_detection
    lulu_cover_dimensions lulu_print_cost_calculation lulu_print_job lulu_print_product_matches lulu_shipping_options
    map_topic_proposal_v1 media_asset media_candidate_verdict media_chapters media_list_ranking_result
    memory_aid memory_hint news_angle_set news_brand_context news_digest
    news_opportunity_report news_result news_triage newsworthiness_verdict opening_hours
    outlier_row page_audio page_block page_brief page_cleaning_report
    page_heading page_image page_link page_list page_metadata
    page_removal page_section page_video place_review place_reviews
    plan_page_draft plan_page_outline plan_page_research plan_page_review podcast_episode
    post_transcript postal_address pr_play_menu pricing_proposal product_research
    product_result progress_tracker provider_run_receipt publish_preflight questionnaire
    quiz_set rag_cross_doc_search_result rag_search_result rag_synthesize_result rating
    redirect_hop refusal retrieved_chunk reverse_image_search_results review_verdict
    schema_proposal scraped_page scraper_batch_result scraper_crawl_result seo_keyword_relationship_research_result
    seo_package seo_rank_portfolio seo_rank_reading seo_rank_serp_landscape seo_rank_target
    seo_rank_target_removal seo_ruling_confirmation seo_ruling_confirmation_set seo_ruling_correction seo_ruling_correction_set
    seo_ruling_dimension seo_ruling_dimension_catalog seo_ruling_example seo_ruling_example_set seo_ruling_keyword
    seo_ruling_keyword_set seo_ruling_matcher seo_ruling_matcher_hit seo_ruling_matcher_hit_set seo_ruling_matcher_set
    serial_observation_timeline serp_placement shopping_results social_post social_profile
    social_search_results source_ref space_build_result space_database_design space_notion_import
    study_notes study_pack_set swipe_collection swipe_deck trend_report
    troubleshooting_guide unfolding_ruling value_assessment video_prompt_options video_result
    visual_map web_result web_search_results`.split(/\s+/),
)

/**
 * The table is asked first, and the set only when the table has nothing, so a kind listed in both
 * would take its table entry as it stands, without the empty rows added. `rating` is in the set
 * alone and gets `{ menu_rows: [] }`. A kind in neither gives undefined, which spreads as nothing
 * and leaves the default.
 */
export const kindEntry = (kind: string): Partial<BlockMenuOptions> | undefined =>
  ownValue(KINDS, kind) ?? (KINDS_WITH_OWN_BUTTONS.has(kind) ? { menu_rows: [] } : undefined)

/** The artifact that blocks of each type are. */
export const FIXED_TYPE_OF_BLOCK: ReadonlyMap<string, ArtifactTypeDef> = new Map(
  ARTIFACT_TYPE_DEFS.flatMap((def) =>
    [def.canvasType, ...def.aliases, ...def.standaloneAliases].map((type) => [type, def] as const),
  ),
)

/**
 * The map holds canvas types and both sorts of alias, so `tsx` reaches the definition whose canvas
 * type is `react`. Were two definitions to share a name, the later in the list would win. A type
 * without a definition, such as `text`, gives undefined.
 */
export const fixedTypeEntry = (blockType: string): BlockMenuOptions | undefined =>
  FIXED_TYPE_OF_BLOCK.get(blockType)?.presentation
