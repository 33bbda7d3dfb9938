import type { Routes } from '../service.ts';
import { state } from '../state.ts';
import type { Feedback } from './portal-state.ts';

export const feedbackRoutes: Routes = {
  'GET /v1/feedback': () => [200, { canSubmitFeedback: state.wantsFeedback }],
  'POST /v1/feedback': ({ body }) => [200, String(state.feedback.push(body as Feedback))],
  'PUT /v1/feedback/{number}': ({ path, body }) => {
    const feedback = state.feedback[Number(path['number']) - 1];
    if (!feedback) return [404];
    Object.assign(feedback, body);
    return [204];
  },
};
