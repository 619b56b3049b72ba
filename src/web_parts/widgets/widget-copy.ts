/** The texts of widgets: the block, the code drawer, the authoring panel, and what their requests come to. */

export const WIDGET_LABEL = 'Widget'
export const WIDGET_SAVED_FLASH_TEXT = 'Saved'
export const WIDGET_REFRESH_LABEL = 'Refresh'
export const WIDGET_REFRESH_FAILED_TOAST = "Couldn't refresh the widget. Try again."
export const WIDGET_STATE_TOO_LARGE_TEXT = "This widget holds too much to save, so your latest changes won't be kept."
export const WIDGET_STATE_SAVE_FAILED_TEXT = "Couldn't save your changes to this widget. Your next change tries again."
export const WIDGET_ERROR_TEXT = "This widget couldn't be shown."
/**
 * Stands in for the widget on a surface where no provider supplies widgets. The envelope is kept
 * in the text all the same.
 */
export const WIDGET_PLACEHOLDER_TEXT = 'A widget stands here. It runs only in a Cortex document.'
/**
 * The accessible name of the menu's button, by which the tests find it.
 */
export const WIDGET_MENU_ARIA_LABEL = 'Widget options'
export const WIDGET_REGENERATE_LABEL = 'Regenerate'
export const WIDGET_OPEN_CODE_LABEL = 'Open code'
export const WIDGET_REMOVE_LABEL = 'Remove widget'
export const WIDGET_REMOVE_CONFIRM_TITLE = 'Remove this widget?'
/**
 * Comes with the question that is asked when the widget holds entries, or when that can't be found
 * out.
 */
export const WIDGET_REMOVE_CONFIRM_DESCRIPTION = "Everything that people saved in it goes too. This can't be undone."

export const WIDGET_CODE_DRAWER_TITLE = 'Widget code'
export const WIDGET_CODE_EDIT_LABEL = 'Edit'
export const WIDGET_CODE_COPY_LABEL = 'Copy'
export const WIDGET_CODE_COPIED_TOAST = 'Code copied'
export const WIDGET_CODE_COPY_FAILED_TOAST = "Couldn't copy the code."
export const WIDGET_CODE_DISCARD_CONFIRM_TITLE = 'Discard your changes?'
export const WIDGET_CODE_DISCARD_CONFIRM_DESCRIPTION = 'The widget keeps the code it has now.'
export const WIDGET_CODE_DISCARD_CONFIRM_LABEL = 'Discard changes'
export const WIDGET_CODE_SAVE_OR_DISCARD_TOAST = 'Save the code that you are writing, or discard it, before you go on.'
export const WIDGET_CODE_CANCEL_LABEL = 'Cancel'
export const WIDGET_CODE_SAVE_LABEL = 'Save'
export const WIDGET_CODE_SAVING_LABEL = 'Saving…'
export const WIDGET_CODE_SAVED_TOAST = 'Code saved'
export const WIDGET_CODE_SAVE_FAILED_MESSAGE = "Couldn't save the code. Try again."
export const WIDGET_CODE_GONE_TOAST = 'This widget no longer exists, so its code was closed.'
/**
 * For a tab labelled "CSS" this gives "CSS code".
 */
export const widgetCodeFieldLabel = (tabLabel: string) => `${tabLabel} code`

export const WIDGET_AUTHORING_TITLE = 'Make a widget'
export const WIDGET_AUTHORING_CLOSE_LABEL = 'Close'
/**
 * An insertion of pasted HTML holds the panel open until its answer comes, and Escape doesn't
 * close it either.
 */
export const WIDGET_AUTHORING_CLOSE_PENDING_TITLE = 'Wait until the widget is inserted'
export const WIDGET_AUTHORING_TABLIST_LABEL = 'How to make the widget'
export const WIDGET_AUTHORING_DESCRIBE_TAB_LABEL = 'Describe it'
export const WIDGET_AUTHORING_PASTE_TAB_LABEL = 'Paste HTML'
export const WIDGET_AUTHORING_AGENT_TAB_LABEL = 'Agent output'
export const WIDGET_AUTHORING_PROMPT_LABEL = 'What the widget should do'
export const WIDGET_AUTHORING_PROMPT_PLACEHOLDER = 'A checklist for the site visit that remembers what is ticked'
export const WIDGET_AUTHORING_GENERATE_LABEL = 'Generate'
export const WIDGET_AUTHORING_GENERATING_LABEL = 'Generating…'
/**
 * Sends the same prompt again after a failure, without typing it anew.
 */
export const WIDGET_AUTHORING_TRY_AGAIN_LABEL = 'Try again'
export const WIDGET_AUTHORING_TEXTAREA_LABEL = "The widget's HTML"
export const WIDGET_AUTHORING_PASTE_PLACEHOLDER = 'HTML with its styles and scripts inline'
export const WIDGET_AUTHORING_INSERT_LABEL = 'Insert'
export const WIDGET_AUTHORING_INSERTING_LABEL = 'Inserting…'
export const WIDGET_AGENT_RUNS_LOADING_TEXT = 'Loading finished runs…'
export const WIDGET_AGENT_RUNS_LOAD_FAILED_MESSAGE = "Couldn't load the finished runs."
/**
 * Reads the same as the panel's other retry label, so a search by name finds two buttons if both
 * are ever on screen together.
 */
export const WIDGET_AGENT_RUNS_RETRY_LABEL = 'Try again'
export const WIDGET_AGENT_RUNS_EMPTY_TITLE = 'No finished runs yet'
export const WIDGET_AGENT_RUNS_EMPTY_BODY = 'When an agent finishes a run, you can make a widget of its output.'
export const WIDGET_AGENT_RUNS_GROUP_LABEL = 'Finished runs'

export const WIDGET_INSERTED_TOAST = 'Widget inserted'
export const WIDGET_INSERT_FAILED_HEADLINE = "Couldn't insert the widget."
/**
 * Says neither that it failed nor that it worked: without an answer, the server may have made the
 * widget all the same.
 */
export const WIDGET_INSERT_MAY_NOT_HAVE_LANDED =
  "Vemra couldn't be reached, so the widget may or may not have been made. Check your connection and try again."
/**
 * A whole sentence, as a text chosen by a refusal's code has to be: `sentenceOf` puts no headline
 * before it.
 */
export const WIDGET_INSERT_CODE_REFUSED = "This HTML can't become a widget. Make sure it loads nothing from outside."
export const WIDGET_INSERT_UNREADABLE_ANSWER = "Couldn't insert the widget: Vemra's answer was unreadable. Try again."
/**
 * The server had made the widget by then, so its record is removed again.
 */
export const WIDGET_INSERT_PLACEMENT_LOST_MESSAGE = "The widget wasn't inserted, because its place in the text is gone."
/**
 * Ends in a full stop because the server's own words may follow after a space: "Couldn't generate
 * the widget. Too vague."
 */
export const WIDGET_GENERATE_FAILED_HEADLINE = "Couldn't generate the widget."
export const WIDGET_GENERATE_MAY_NOT_HAVE_LANDED =
  "Vemra couldn't be reached, so the widget may or may not have been generated. Check your connection and try again."
/**
 * For a success that carries no usable widget, such as a 200 with an empty object.
 */
export const WIDGET_GENERATE_UNREADABLE_ANSWER =
  "Couldn't show the new widget: Vemra's answer was unreadable. Try again."
export const WIDGET_GENERATION_CANCELLED_MESSAGE = 'Generating was cancelled.'
/**
 * Without "Try again", unlike WIDGET_CODE_SAVE_FAILED_MESSAGE, so that a reason can follow it.
 */
export const WIDGET_CODE_SAVE_FAILED_HEADLINE = "Couldn't save the code."
export const WIDGET_CODE_SAVE_MAY_NOT_HAVE_LANDED =
  "Vemra couldn't be reached, so the code may or may not have been saved. Check your connection and save again."
export const WIDGET_CODE_SAVE_REFUSED = "The code wasn't saved, because it loads something from outside the widget."
export const WIDGET_CODE_SAVE_UNREADABLE_ANSWER =
  "Vemra's answer was unreadable. Save again to be sure the code is kept."
/**
 * Also shown when the server answers 404, since the widget is gone either way.
 */
export const WIDGET_REMOVED_TOAST = 'Widget removed'
/**
 * Stands alone when the refusal brings no words of its own, as with a 500 and an empty body.
 */
export const WIDGET_REMOVE_FAILED_HEADLINE = "Couldn't remove the widget."
export const WIDGET_REMOVE_MAY_NOT_HAVE_LANDED =
  "Vemra couldn't be reached, so the widget may or may not have been removed. Check your connection and try again."
/**
 * The same words as WIDGET_AGENT_RUNS_LOAD_FAILED_MESSAGE, so a change to one leaves the two
 * unlike.
 */
export const WIDGET_AGENT_RUNS_LOAD_FAILED_HEADLINE = "Couldn't load the finished runs."
/**
 * Shown once per paste, however many widgets were dropped from it. The rest of the pasted content
 * still goes in.
 */
export const WIDGET_PASTE_LEFT_OUT_TOAST =
  'A widget works only in the document that it was made in, so it was left out.'
/**
 * Shown when the editor goes while an insertion or a first generation is pending. Regenerating
 * doesn't bring it up, because that widget is already in the text.
 */
export const WIDGET_LEFT_WHILE_MAKING_TOAST =
  "Your widget wasn't finished because you left the document before it was ready."
