/*
 * Turns the name of a tool that the agent called into what a proposal card needs: the action type,
 * a title to fall back on, the argument that may hold a better title, and whether a refusal stays
 * silent. The lookup runs in a fixed order: names with a card of their own are dropped, then the
 * table is tried, then the prefix. readProposalCard uses the whole record, while mayBecomeCard
 * only asks whether there is one, so a change here moves both together.
 */
import type { ActionType } from '../../../bridge/chat/action-type-labels'

const PROPOSE_PREFIX = 'propose_'
/** The agent explains these tools' refusals in its own text. */
const QUIET_REFUSALS = new Set([
  'propose_add_agent_rule',
  'propose_update_skill_playbook',
  'propose_call_scorecard_change',
  'propose_csv_import',
])
/** The web app has a special card for these. */
const OWN_CARDS = new Set(['propose_bind_client_accounts'])

/**
 * Keyed by the exact tool name. Several tools may share an action type: propose_doc, propose_sow
 * and both drafts all give create_doc. Names without the prefix, such as draft_newsletter or
 * clickup_import_space, count as proposals only because they stand here. Where the third entry is
 * absent, a title among the arguments is ignored, so propose_slack_message starts from 'Proposed
 * Slack message' whatever the call holds.
 */
const KNOWN: Readonly<Record<string, readonly [actionType: ActionType, fallbackTitle: string, titleArg?: string]>> = {
  propose_issue: ['create_issue', 'Proposed issue', 'title'],
  propose_slack_message: ['send_slack', 'Proposed Slack message'],
  propose_doc: ['create_doc', 'Proposed Google Doc', 'title'],
  propose_sow: ['create_doc', 'Proposed Google Doc', 'title'],
  draft_linkedin_post: ['create_doc', 'Drafted LinkedIn post'],
  draft_newsletter: ['create_doc', 'Drafted newsletter'],
  propose_create_agent: ['create_agent', 'Proposed agent', 'name'],
  propose_register_brand_template: ['register_brand_template', 'Register brand template', 'name'],
  change_brand_template_spot: ['register_brand_template', 'Change a spot on this template'],
  propose_slide_deck: ['create_slide_deck', 'Generate slide deck', 'title'],
  propose_csv_import: ['import_csv_rows', 'CSV import preview'],
  propose_create_folder: ['create_folder', 'New Folder', 'name'],
  propose_create_list: ['create_list', 'New List', 'name'],
  clickup_import_space: ['propose_import_clickup', 'Import preview (ClickUp)'],
  asana_import_space: ['propose_import_asana', 'Import preview (Asana)'],
  monday_import_space: ['propose_import_monday', 'Import preview (monday)'],
  pandadoc_import_contracts: ['propose_import_pandadoc', 'Import preview (PandaDoc)'],
  asana_create_tasks_from_open_list: ['asana_create_tasks', 'Create tasks in Asana'],
  propose_vemra_task: ['vemra_task_create', 'New Task'],
  propose_update_task: ['update_task', 'Update task'],
  propose_update_tasks: ['update_tasks', 'Update several tasks at once'],
  propose_move_task: ['move_task', 'Move task'],
  propose_delete_task: ['delete_task', 'Delete task'],
  propose_update_agent_instructions: ['update_agent_instructions', 'Update agent instructions'],
  propose_assign_thread_to_list: ['assign_thread_to_list', 'Assign chat to List'],
  propose_pause_agent: ['pause_agent', 'Pause agent'],
  propose_resume_agent: ['resume_agent', 'Turn a paused agent back on'],
  propose_rename_agent: ['rename_agent', 'Rename an agent'],
  propose_delete_agent: ['delete_agent', 'Delete agent'],
  propose_set_agent_schedule: ['set_agent_schedule', 'Change when an agent runs'],
  propose_run_agent: ['run_agent', 'Put an agent to work on something'],
  propose_add_agent_rule: ['add_agent_rule', 'Add a standing rule'],
  propose_update_skill_playbook: ['update_skill_playbook', 'Edit a playbook'],
  propose_hire_agent: ['hire_agent', 'Hire an agent from the catalog'],
  propose_install_playbook: ['install_skill_playbook', 'Install a playbook on an agent'],
  propose_create_client: ['create_client', 'Create a client', 'name'],
  propose_create_clients: ['create_clients', 'Create several clients at once'],
  propose_create_agents: ['create_agents', 'Create several agents at once'],
  propose_send_email: ['send_email_message', 'Send an email'],
  propose_client_recap_email: ['send_client_recap_email', 'Draft client recap email in Gmail'],
  propose_rename_folder: ['rename_folder', 'Rename Folder'],
  propose_move_folder: ['move_folder', 'Move Folder'],
  propose_delete_folder: ['delete_folder', 'Delete Folder'],
  propose_rename_list: ['rename_list', 'Rename List'],
  propose_move_list: ['move_list', 'Move List'],
  propose_archive_list: ['archive_list', 'Archive List'],
  propose_brief_update: ['brief_update', 'Update Brief'],
  propose_company_knowledge: ['update_company_knowledge', 'New company knowledge', 'title'],
  propose_division: ['create_company_division', 'New division', 'name'],
  propose_role: ['create_company_role', 'New role', 'name'],
  propose_workflow: ['create_company_workflow', 'New repeating work', 'name'],
  propose_sop: ['create_company_sop', 'New written-up procedure', 'title'],
  propose_company_profile_change: ['update_company_profile', 'Company profile change'],
  propose_call_scorecard_change: ['call_scorecard_change', 'Scorecard change'],
  propose_saved_view: ['saved_view_change', 'Change a saved view'],
}

/**
 * Action type and fallback title are null together, and only for a tool that was recognised by its
 * prefix alone.
 */
export type ProposalTool = {
  readonly actionType: ActionType | null
  /**
   * Null makes readProposalCard build the title from the tool's name: propose_sync_all becomes
   * 'Propose sync all'.
   */
  readonly fallbackTitle: string | null
  /** The argument that holds the title. */
  readonly titleArg?: string
  /**
   * Affects refused results only. The same tool still gets its pending and staged cards.
   */
  readonly quietRefusal: boolean
}

/** Null for a tool that proposes nothing that this app can show. */
export function proposalTool(name: string): ProposalTool | null {
  // Must come before the prefix test, which would accept this name and give it a general card.
  if (OWN_CARDS.has(name)) return null
  // The own-property test matters because the name comes from outside. A plain lookup of
  // 'constructor' would find the function that objects inherit, and taking that apart as a tuple
  // would throw.
  const known = Object.hasOwn(KNOWN, name) ? KNOWN[name] : undefined
  if (known) {
    const [actionType, fallbackTitle, titleArg] = known
    // The quiet set is consulted for names in the table only. A name added to the set but not to
    // the table would still show its refusals, because the prefix branch below sets the flag to
    // false.
    return { actionType, fallbackTitle, titleArg, quietRefusal: QUIET_REFUSALS.has(name) }
  }
  // The bare prefix has nothing after it to name an action, so 'propose_' gives null while
  // 'propose_x' passes.
  const isProposal = name.startsWith(PROPOSE_PREFIX) && name !== PROPOSE_PREFIX
  return isProposal ? { actionType: null, fallbackTitle: null, quietRefusal: false } : null
}
