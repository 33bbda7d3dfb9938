import { Editor, type EditorEvents, Node } from '@tiptap/core';
import Mention from '@tiptap/extension-mention';
import StarterKit from '@tiptap/starter-kit';
import type { SuggestionProps } from '@tiptap/suggestion';
import { cleanHtml } from '../clean-html';

export interface Mentioned {
  readonly id: string;
  readonly label: string;
}

/** What can be mentioned for the text typed after the marker, and where that text stands on the screen. */
export interface Offer {
  readonly items: readonly Mentioned[];
  readonly getPlace: () => DOMRect;
  readonly choose: (item: Mentioned) => void;
}

interface Setup {
  readonly element: HTMLElement;
  readonly content: string;
  readonly marker: string;
  readonly find: (query: string) => Mentioned[];
  readonly offer: (offer: Offer | null) => void;
  /** Returns whether the key was used to move in the list of suggestions or to choose from it. */
  readonly onKey: (event: KeyboardEvent) => boolean;
  readonly onUpdate: (html: string) => void;
  readonly onFocus: (event: FocusEvent) => void;
  readonly onBlur: (event: FocusEvent) => void;
}

/** Keeps HTML that the editor can't edit, such as tables, as one piece that can only be deleted. */
const createPiece = (name: string, tag: string, group: 'block' | 'inline') =>
  Node.create({
    name,
    group,
    inline: group === 'inline',
    atom: true,
    addAttributes: () => ({
      html: { default: '', rendered: false, parseHTML: (element) => cleanHtml(element.outerHTML) },
    }),
    parseHTML: () => [{ tag }],
    renderHTML: ({ node }) => {
      const template = document.createElement('template');
      template.innerHTML = node.attrs['html'] as string;
      return template.content.firstElementChild ?? ['span'];
    },
  });

/** Creates the editor for formatted text. In a file of its own, because its library is large. */
export function openRichText({ element, content, marker, find, offer, onKey, ...listeners }: Setup): Editor {
  const show = ({ items, clientRect, command }: SuggestionProps<Mentioned, Mentioned>) => {
    const getPlace = () => clientRect?.() ?? element.getBoundingClientRect();
    offer(items.length > 0 ? { items, getPlace, choose: command } : null);
  };
  return new Editor({
    element,
    content,
    extensions: [
      StarterKit.configure({ link: { openOnClick: false }, trailingNode: false }),
      createPiece('table', 'table', 'block'),
      createPiece('picture', 'picture, img', 'inline'),
      Mention.configure({
        HTMLAttributes: { class: 'mention' },
        suggestion: {
          char: marker,
          items: ({ query }) => find(query),
          render: () => ({
            onStart: show,
            onUpdate: show,
            onExit: () => {
              offer(null);
            },
            onKeyDown: ({ event }) => onKey(event),
          }),
        },
      }),
    ],
    onUpdate: ({ editor }) => {
      listeners.onUpdate(editor.isEmpty ? '' : editor.getHTML());
    },
    onFocus: ({ event }: EditorEvents['focus']) => {
      listeners.onFocus(event);
    },
    onBlur: ({ event }: EditorEvents['blur']) => {
      listeners.onBlur(event);
    },
  });
}
