// The tables of the platform, by schema, with the record type of their rows. A table whose type is not its own name has
// the type behind a colon.
export const TABLES_BY_SCHEMA: Readonly<Record<string, string>> = {
  agent: `
    definition:agent message_template org_chart_publication position prompt_block:agent_prompt_block review_queue
    understanding_profile:agent_understanding_profile`,
  ai: 'model_definition:ai_model',
  app: 'company_app definition:app',
  appointment: `
    appointment booking_page:appointment_booking_page resource:appointment_resource service:appointment_service`,
  billing: `
    free_period_grant:billing_free_period_grant membership_plan:billing_membership_plan run_approval
    spend_alarm:billing_spend_alarm spend_hold:billing_spend_hold`,
  brand: `
    asset:brand_asset brand choice:brand_choice exclusion:brand_exclusion finding:web_discovered_item
    offering:brand_offering offering_program:brand_offering_program persona:brand_persona
    voice_fingerprint:brand_voice_fingerprint`,
  browser: 'handoff:browser_handoff',
  canvas: 'canvas_items:canvas_item',
  chat: `
    agent_memory:cx_agent_memory agent_run agent_task:cx_agent_task artifact conversation message
    pending_injection:cx_pending_injection user_todo:cx_user_todo`,
  code: 'code_file_folders:code_folder code_files:code_file code_repositories:code_repository',
  commerce: `
    asset_identifier:commerce_asset_identifier asset_unknown:commerce_asset_unknown
    intake_artifact:commerce_intake_artifact intake_asset:commerce_intake_asset label_design:commerce_label_design
    qr_code:commerce_qr_code recall_audit:commerce_recall_audit`,
  communication: `
    calendar calendar_event mail_campaign mail_domain mail_filter mail_flow mail_folder mail_form mail_inbox
    mail_message mail_segment mail_signature meet_meetings:meet_meeting notification`,
  company: `
    legal_entity legal_entity_document legal_entity_identifier legal_entity_person legal_entity_registration`,
  condensed: 'condensed_set condensing_plan',
  content: 'document',
  content_ir: `
    converter_definition:content_ir_converter_definition kind_component:content_ir_kind_component
    kind_component_incident:content_ir_kind_component_incident kind_component_layer:content_ir_kind_component_layer
    kind_definition:content_ir_kind kind_instance:content_ir_kind_instance`,
  crm: `
    deal:crm_deal interaction:crm_interaction outreach_list:crm_outreach_list
    outreach_list_member:crm_outreach_list_member party party_research:crm_party_research
    sending_identity:crm_sending_identity`,
  custom: `
    anon_form anon_token base:custom_base base_snapshot:custom_base_snapshot context_scope_items:context_item
    context_scope_types:scope_type context_scopes:scope doc_render io_import portal:custom_portal record table
    template:custom_template template_install:custom_template_install`,
  dictionary: 'dict_entries:dict_entry dict_settings:dict_setting',
  docproc: 'page_extraction_jobs:page_extraction_job page_extraction_results processed_documents:processed_document',
  education: `
    assessment deck_suggestion fc_card fc_set game_room learn_doc quiz_sessions:quiz_session study_attempt study_goal
    study_media study_plan study_session`,
  esign: 'campaign:esign_campaign envelope:esign_envelope template:esign_template',
  files: 'files:file folders:folder page_annotations:file_page_annotations webhooks',
  growth: 'loop_run:growth_loop_run',
  hr: `
    employee:hr_employee employer_profile:hr_employer_profile establishment:hr_establishment
    leave_request:hr_leave_request`,
  hub: 'page:hub_page',
  iam: `
    api_keys:iam_api_key invitations:invitation memberships:membership oauth_app:iam_oauth_app
    org_section:iam_org_section org_section_placement:iam_org_section_placement organizations:organization
    permissions:permission_grant team`,
  interview: 'hole:interview_hole session:interview_session turn:interview_turn',
  legal: 'wc_claim',
  local: 'business_location:local_business_location location_listing:local_location_listing',
  mandate: 'definition:mandate provision_snapshot readiness_verdict:mandate_readiness_verdict',
  marketing: 'initiative:marketing_initiative',
  media: 'source_library:media_source_library',
  ops: 'mac_fleet_host:ops_mac_fleet_host proof_check:ops_proof_check proof_scenario:ops_proof_scenario',
  plan: 'entity:plan_entity node:plan_node',
  platform: `
    action_request:platform_action_request assists:assist attention_item_state categories:category comments:comment
    dated_change:platform_dated_change graph_overlay knob_override cendrel_corpus_item rulebook
    saved_view:platform_saved_view share_links:platform_share_link short_links:short_link tag`,
  podcast: 'pc_episodes:pc_episode pc_shows:pc_show',
  projects: `
    boards:board project_milestone project_section project_update projects:project task_checklist_item task_user_state
    tasks:task threads:thread`,
  public: 'sandbox_instances:sandbox_instance',
  rag: `
    data_stores:data_store scope_association_suggestions:scope_association_suggestion
    scope_item_value_suggestions:scope_item_value_suggestion`,
  research: `
    rs_document:research_document rs_media:research_media rs_source:research_source rs_tag:research_tag
    rs_template:research_template rs_topic:research_topic`,
  scheduler: 'sch_task',
  scraper: 'comparison_run:scraper_comparison_run',
  seo: `
    ai_visibility_brand_check:seo_ai_visibility_brand_check change_set:seo_change_set competitor:seo_competitor
    competitor_opportunity:seo_competitor_opportunity coverage_tracker:seo_coverage_tracker
    dimension_value_matcher:seo_dimension_value_matcher keyword:seo_keyword keyword_facet:seo_keyword_facet
    map_facet:seo_map_facet map_facet_value:seo_map_facet_value map_topic:seo_map_topic rank_target:seo_rank_target
    reputation_case:seo_reputation_case site_geo_area:seo_site_geo_area site_vocabulary:seo_site_vocabulary
    source_request:seo_source_request starter_pack:seo_starter_pack story_angle:seo_story_angle
    topical_map:seo_topical_map`,
  skill: 'definition:skill',
  social: `
    kpi_goal:social_kpi_goal post:social_post post_analysis:social_post_analysis property:social_property
    remix_output:social_remix_output social_profile swipe_collection:social_swipe_collection
    tracked_account:social_tracked_account video_composition_version:social_video_composition_version
    video_project:social_video_project video_variant:social_video_variant watchlist_hit:social_watchlist_hit`,
  tool: `
    api_connector api_endpoint bundle:tool_bundle definition:tool executor:tool_executor mcp_server mcp_user_conn
    ui:tool_ui`,
  transcripts: 'studio_documents studio_sessions:studio_session transcripts:transcript',
  ui: 'decision_pick:ui_decision_pick ui_client ui_surface:surface',
  users: `
    credential_items:credential_item integration_connection_resources:integration_connection_resource
    integration_connections:integration_connection profiles:user_profile user_feedback user_memory
    user_preferences:user_preference`,
  web: `
    crawl_schedule:web_crawl_schedule crawl_session:web_crawl_session finding:web_finding page:web_page
    screenshot:web_screenshot search_review:web_search_review site:web_site sitemap:web_sitemap snapshot:web_snapshot
    youtube_video:web_youtube_video`,
  workbench: `
    file_template google_document notes:note pick_list_item_live:pick_list_item pick_list_live:pick_list presentation
    product_capture_item product_capture_question udt_documents:udt_document udt_workbooks:workbook`,
  workflow: `
    comparison:workflow_comparison definition:workflow plan:workflow_plan plan_sample:workflow_plan_sample
    review_issue:workflow_review_issue run:workflow_run template:workflow_template trigger:workflow_trigger`,
}

/** Types whose rows lie in no table that pages know. */
export const TYPES_WITHOUT_TABLE = 'cms_page cms_site html_page'

/** Older and shorter names of a type, each with its type behind a colon. */
export const ALIASES = `
  action_request:platform_action_request agent_app:app agent_system_prompt:agent applet:app
  appointment_page:appointment_booking_page bing_webmaster_site:integration_connection_resource
  bluesky_account:integration_connection_resource cld_file:file cloud_file:file content_plan_entity:plan_entity
  content_plan_node:plan_node custom.record:record custom_table:record dataset:table dictionary_entries:dict_entry
  dictionary_settings:dict_setting feedback:user_feedback github_repository:integration_connection_resource
  kind_component:content_ir_kind_component kind_component_layer:content_ir_kind_component_layer
  kind_definition:content_ir_kind kind_instance:content_ir_kind_instance mail_audience:crm_outreach_list media:file
  membership_plan:billing_membership_plan memory:cx_agent_memory org_section:iam_org_section
  organization_member:membership pick_list_choice:pick_list_item pick_list_choices:pick_list picklist:pick_list
  picklist_item:pick_list_item podcast_episode:pc_episode podcast_show:pc_show sandbox:sandbox_instance
  search_console_property:integration_connection_resource space:document spend_alarm:billing_spend_alarm
  structured_list:pick_list structured_list_item:pick_list_item studio_document:studio_documents
  tool_ui_component:tool_ui topical_map:seo_topical_map transcript_session:studio_session web_brand:brand
  web_brand_asset:brand_asset web_brand_choice:brand_choice web_brand_exclusion:brand_exclusion
  web_brand_offering:brand_offering web_brand_persona:brand_persona web_business_location:local_business_location
  web_property:social_property web_voice_fingerprint:brand_voice_fingerprint webhook:webhooks
  workflow.review_issue:workflow_review_issue`
