/** What a patient did with a message when its screen closes. */
export const MessageAction = {
  MarkAsUnread: 'markAsUnread',
  DeleteThread: 'deleteThread',
  DeleteDraftMessage: 'deleteDraftMessage',
  Reply: 'reply',
  Archive: 'archive',
  Unarchive: 'unarchive',
  MarkAsRead: 'markAsRead',
  SaveAsDraft: 'saveAsDraft',
  SendMessage: 'sendMessage',
  None: 'none',
  Error: 'error',
} as const;
export type MessageAction = (typeof MessageAction)[keyof typeof MessageAction];
