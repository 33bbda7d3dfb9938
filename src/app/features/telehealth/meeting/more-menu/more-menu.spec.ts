/*
 * Checks which items `MoreMenu` offers in three layouts, and which of them are disabled or marked
 * as news. The layout service is real and is switched with `show`, while the chat, the browser and
 * the video filter are stubs.
 */
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { EmbeddedBrowserService } from '../../../../base/native/embedded-browser-service';
import { TelehealthLayouts } from '../../visits/telehealth-constants';
import { MeetingChat } from '../chat/meeting-chat';
import { MeetingMediaService } from '../connection/meeting-media-service';
import { MeetingLayout } from '../controls/meeting-layout';
import { VideoFilterService } from '../effects/video-filter-service';
import { MoreMenu } from './more-menu';

const { WaitingRoom, Preview, Speaker } = TelehealthLayouts;
/**
 * In the order of the menu, as the comparison of the labels below depends on it.
 */
const usual = ['PARTICIPANTS', 'BACKGROUND_EFFECTS', 'TEST_MIC_CAM'];

it.each([
  { layout: WaitingRoom, hasChat: true, items: [] },
  { layout: Preview, hasChat: true, items: usual },
  { layout: Speaker, hasChat: true, items: ['CHAT', ...usual] },
  { layout: Speaker, hasChat: false, items: usual },
])('offers $items in $layout, with the chat in the menu: $hasChat', ({ layout, hasChat, items }) => {
  TestBed.configureTestingModule({
    providers: [
      MeetingLayout,
      MoreMenu,
      { provide: EmbeddedBrowserService, useValue: {} },
      { provide: MeetingChat, useValue: { enableChatButtonRelocation: () => hasChat, haveNewMessages: () => true } },
      { provide: MeetingMediaService, useValue: {} },
      { provide: VideoFilterService, useValue: { isSupportVideoFilter$: of(false) } },
    ],
  });
  const menu = TestBed.inject(MoreMenu);
  // The menu exists before the layout changes, so this also shows that its computed items follow
  // the layout.
  TestBed.inject(MeetingLayout).show(layout);
  expect(menu.moreMenuItems().map(({ label }) => label)).toEqual(items.map((item) => `telehealth.${item}`));
  expect(menu.moreMenuButtonVisible()).toBe(items.length > 0);
  // The stub reports new messages in every row, yet the mark may appear on the chat item alone.
  // The others leave `hasNews` undefined, hence the `!!`.
  for (const { label, hasNews } of menu.moreMenuItems()) expect(!!hasNews).toBe(label === 'telehealth.CHAT');
  const disabled = menu.moreMenuItems().filter((item) => item.disabled);
  // The stub says that video filters aren't supported, which disables the backgrounds item but
  // doesn't remove it.
  expect(disabled.map(({ label }) => label)).toEqual(items.length > 0 ? ['telehealth.BACKGROUND_EFFECTS'] : []);
});
