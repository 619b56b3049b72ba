/**
 * Holds the sentences that the form shows: why a control is held back, how far a press has got,
 * and why it failed. The provider, the controls and `refusalMessage` choose among them.
 */
export const A2UI_READ_ONLY_REASON = 'This form is filled in in Vemra on the web.'
export const A2UI_NO_SUBMIT_REASON = 'This form has no button to send it with.'
export const A2UI_SENDING_REASON = 'Sending…'
export const A2UI_VIEW_MODE_REASON = 'Leave the preview to use this form.'
export const A2UI_SENT_REASON = 'Sent. Somebody has to approve it before it is done.'
/**
 * Takes the place of the button's own label after an accepted press. The form tests look for this
 * exact word as the button's name.
 */
export const A2UI_SENT_LABEL = 'Sent'

/** The answer can be lost after the form was sent. */
export const A2UI_SUBMIT_FAILED_MESSAGE = 'This may not have been sent. Check your inbox, then try again.'
export const A2UI_SUBMIT_NOT_FOUND_MESSAGE = 'This action no longer exists. Ask the agent for a new one.'
export const A2UI_SUBMIT_INVALID_MESSAGE = 'Something in the form isn’t right. Check it, then try again.'
