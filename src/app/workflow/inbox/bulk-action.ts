import type { WorkflowAction, WorkflowActivity } from '@shell/workflow/workflow-records';
import { offeredActions, type Decision } from '../decisions';

/** What the approver's next decision is about. */
export const markedOf = (activities: readonly WorkflowActivity[]) =>
  activities.filter(({ selected }) => selected);

/** What the marked activities offer, each once, in the order in which it first comes. */
export function distinctActions(activities: readonly WorkflowActivity[]): WorkflowAction[] {
  const actions = markedOf(activities).flatMap(offeredActions);
  return [...new Map(actions.map((action) => [`${action.id}:${action.label}`, action])).values()];
}

/** Each marked activity that offers an action of this id, whatever it calls that action. */
export function decisionsFor(
  activities: readonly WorkflowActivity[],
  chosen: WorkflowAction,
): Decision[] {
  return markedOf(activities).flatMap((activity) =>
    offeredActions(activity)
      .filter(({ id }) => String(id) === String(chosen.id))
      .map((action) => ({ activity, action })),
  );
}
