import type { WorkflowAction, WorkflowActivity } from '@shell/workflow/workflow-records';
import { offeredActions, type Decision } from '../decisions';

export const markedOf = (activities: readonly WorkflowActivity[]) =>
  activities.filter(({ selected }) => selected);

/** The actions that the marked activities offer, without duplicates. */
export function distinctActions(activities: readonly WorkflowActivity[]): WorkflowAction[] {
  const actions = markedOf(activities).flatMap(offeredActions);
  return [...new Map(actions.map((action) => [`${action.id}:${action.label}`, action])).values()];
}

/**
 * The decisions for all marked activities that offer the chosen action. Compares the action's id,
 * since its label may differ between activities.
 */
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
