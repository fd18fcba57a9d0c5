namespace Brelun.UI;

/// <summary>A pointed thing that may offer a context window to the hand menu of the body part that points at it.</summary>
public interface I_UIContextOptionFlag
{
    I_UIContextOptionContainer? GetContextOptionContainer();
}

/// <summary>Says who lends a window or page, and under which id.</summary>
public interface I_UIContextOptionContainer
{
    I_UIContextOptionLender? GetContextResponder();
    void SetContextResponder(I_UIContextOptionLender? aResponder);
    object? GetContextID();
    void SetContextID(object? anID);

    /// <summary>The borrower may keep the lent thing on the hand, as equipment.</summary>
    bool GetIsEquippable();

    void SetIsEquippable(bool isEquippable);
}

/// <summary>Lends one thing at a time: a new loan ends the one before.</summary>
public interface I_UIContextOptionLender
{
    /// <param name="targetTransform">What the lent window refers to.</param>
    /// <returns>The window or page, or null when there is nothing to lend.</returns>
    SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform);

    bool IsContextAvailable(object? contextId);

    /// <summary>The borrower is done: from now on the thing is the lender's again.</summary>
    void TakeContextMenuBack(SceneObject aContext, object? contextId);
}

/// <summary>Borrows a window or page, as a hand menu does.</summary>
public interface I_UIContextOptionBorrower
{
    /// <summary>The lender wants its thing back.</summary>
    void ReturnContextMenuBack(I_UIContextOptionLender lender);
}
