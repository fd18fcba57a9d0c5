namespace Brelun.Sharing;

/// <summary>
/// The way between world space and the stage's. Everything saved or sent is in stage space, so that every peer can put the
/// shared scene wherever it likes.
/// </summary>
public static class StageSpace
{
    extension(GameUtils)
    {
        public static Transform GetStageTransform() => GameManager.Instance.m_stage!.Transform;

        public static Vector3 WorldToStagePoint(Vector3 point) => GetStageTransform().ToLocalPoint(point);
        public static Vector3 StageToWorldPoint(Vector3 point) => GetStageTransform().ToWorldPoint(point);

        /// <summary>Brings a velocity or an offset into stage space: turned and scaled.</summary>
        public static Vector3 WorldToStage(Vector3 vector) => GetStageTransform().ToLocalVector(vector);

        public static Vector3 StageToWorld(Vector3 vector) => GetStageTransform().ToWorldVector(vector);

        /// <summary>Brings a direction into stage space. It is only turned: its length stays.</summary>
        public static Vector3 WorldToStageDirection(Vector3 direction) => GetStageTransform().ToLocalDirection(direction);

        public static Vector3 StageToWorldDirection(Vector3 direction) => GetStageTransform().ToWorldDirection(direction);

        public static Quaternion WorldToStageRotation(Quaternion rotation) => GetStageTransform().Rotation.Inverse() * rotation;
        public static Quaternion StageToWorldRotation(Quaternion rotation) => GetStageTransform().Rotation * rotation;
    }
}
